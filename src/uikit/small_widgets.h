#pragma once
// Small widgets: a text with links, the sparkle at each touch, a spinner.
#include <cmath>

#include "economy/resource_item.h"
#include "foundation/ui/ui_service.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"

// A text whose <link=address> parts open in the browser.
class ClickableTextMeshPro : public engine::Touchable {
public:
    DESCRIBE(ClickableTextMeshPro)
    void OnClick(const engine::PointerEvent& e) override;
};

// Shows a sparkle wherever a finger comes down, in front of everything. Touches go through it to the widgets behind.
class ActivityTouchEffect : public Activity {
public:
    Ref<Object> touchEffect;  // the sparkle, which is copied for each touch; a copy hides itself at the end of its animation
    DESCRIBE(ActivityTouchEffect, touchEffect)
    Task<> Initialize(Args args) override;
    void SpawnEffect(engine::Vec2 position);
    bool Hits(engine::Vec2) const override { return false; }

protected:
    void Destroyed() override;

private:
    std::vector<Ref<Object>> _allEffects;
};

// A burst of paper scraps that hides itself when it is over.
class SparkleBurst : public engine::Component {
public:
    float seconds = 0.45f, distance = 70;
    DESCRIBE(SparkleBurst, seconds, distance)

protected:
    void Enabled() override;
};

// Keeps an object that grows with the window from getting higher than `height`.
class NoHigher : public engine::Component {
public:
    float height = 0;
    DESCRIBE(NoHigher, height)

protected:
    void Created() override { _usualSizeDelta = Owner().SizeDelta().y; }
    void Enabled() override { Fit(); }
    void LateFrame(float) override { Fit(); }

private:
    void Fit();
    float _usualSizeDelta = 0;  // the object's SizeDelta().y before Fit() makes it smaller
};

// Turns for as long as it is seen.
class Spinner : public engine::Component {
public:
    float speed = -260;  // degrees a second
    DESCRIBE(Spinner, speed)

protected:
    void Frame(float seconds) override { Owner().SetRotation(std::fmod(Owner().Rotation() + speed * seconds, 360.f)); }
};
