#pragma once
#include "engine/input.h"
#include "engine/widgets.h"

// A button that goes on pressing while it is held: at once, after half a second, then every twentieth of one. Sliding off ends it.
class ButtonHold : public engine::Touchable {
public:
    std::function<void()> onClick;      // once for each press
    std::function<void()> onPointerUp;   // the hold is over: the time to sum it up
    bool IsPressing() const { return IsActive() && _isPointerDown; }
    void Press();
    void StartHolding();
    void StopHolding();
    void CheckHolding() { IsPressing() ? StartHolding() : StopHolding(); }
    DESCRIBE(ButtonHold)

    void OnDown(const engine::PointerEvent& e) override;
    void OnUp(const engine::PointerEvent& e) override;
    void OnCancelled() override;

protected:
    void Disabled() override;

private:
    engine::Task<> Repeat();
    engine::Life _holding;
    bool _isHolding = false, _isPointerDown = false;
    engine::Tween _squash;
};
