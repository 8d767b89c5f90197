#pragma once
// Make an object disappear `lifeTime` seconds after it has appeared: HideMe gives it back to its pool, DisableMe only switches it off.
#include "engine/object.h"

class DisableMe : public engine::Component {
public:
    float lifeTime = 1;  // seconds of game time
    DESCRIBE(DisableMe, lifeTime)

protected:
    void Enabled() override;
    void Frame(float seconds) override;
    virtual void HideObject() { Owner().SetActive(false); }

private:
    double _hidesAt = 0;
};

class HideMe : public DisableMe {
public:
    DESCRIBE(HideMe)

protected:
    void HideObject() override;
};
