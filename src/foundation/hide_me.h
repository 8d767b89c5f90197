#pragma once
#include "engine/object.h"

// Switches its object off `lifeTime` seconds after the object has appeared.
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

// Gives its object back to the pool `lifeTime` seconds after the object has appeared.
class HideMe : public DisableMe {
public:
    DESCRIBE(HideMe)

protected:
    void HideObject() override;
};
