#pragma once
// Objects that go by themselves: an effect with HideMe goes back to its pool, one with DisableMe is only switched off. The time
// begins anew whenever the object appears.
#include "engine/object.h"

class DisableMe : public engine::Component {
public:
    float lifeTime = 1;  // seconds of game time
    DESCRIBE(DisableMe, lifeTime)

protected:
    void Enabled() override;
    void Frame(float seconds) override;
    virtual void Go() { Owner().SetActive(false); }

private:
    double _goesAt = 0;
};

class HideMe : public DisableMe {
public:
    DESCRIBE(HideMe)

protected:
    void Go() override;
};
