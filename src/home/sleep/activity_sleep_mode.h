#pragma once
// The screen of the sleep mode: the hero under a lamp, the present stage, the gold won meanwhile, the time and the battery. Sliding the knob aside
// ends it; a touch anywhere shows a hint how to do that.
#include "economy/big_number.h"
#include "engine/widgets.h"
#include "foundation/ui/view.h"

// The knob that ends the sleep mode when it is dragged to the end of its track. Released before that, it jumps back.
class SliderUnlock : public engine::Touchable {
public:
    void Initialize(float leftPos, float rightPos, std::function<void(float)> onDrag, std::function<void()> onEndDrag);
    bool WantsDrag() const override { return true; }
    void OnDown(const engine::PointerEvent& e) override;
    void OnDrag(const engine::PointerEvent& e) override;
    void OnDragEnd(const engine::PointerEvent& e) override;
    void OnCancelled() override;
    DESCRIBE(SliderUnlock)

private:
    void Move(float x);
    float _leftPos = 0, _rightPos = 0, _dragStart = 0;
    std::function<void(float)> _onDrag;  // gets the knob's x
    std::function<void()> _onEndDrag;
};

// The track with the knob. Calls onUnlock when the knob has been dragged to the end.
class SlideToUnlock : public engine::Component {
public:
    float PADDING_LEFT = 15, PADDING_RIGHT = 50;  // how far from the track's ends the knob stops
    Ref<engine::Image> _fillImage;
    Ref<SliderUnlock> _sliderUnlock;
    void Initialize(std::function<void()> onUnlock);
    DESCRIBE(SlideToUnlock, PADDING_LEFT, PADDING_RIGHT, _fillImage, _sliderUnlock)
};

class SleepModeBattery : public engine::Component {
public:
    engine::Color _batteryNormalColor = engine::Color::FromHex(0x91ea5b), _lowBateryColor = engine::Color::FromHex(0xe55a30);
    Ref<engine::Image> _batteryIcon, _fillImage;
    Ref<engine::Text> _baterryValue;
    void SetData();
    DESCRIBE(SleepModeBattery, _batteryNormalColor, _lowBateryColor, _batteryIcon, _fillImage, _baterryValue)
};

// Tells the painter that everything before this object in the template seldom changes: then only the hero, who comes after it, is painted anew in
// each frame.
class StillNight : public engine::Component {
    DESCRIBE(StillNight)
protected:
    void Draw(engine::Canvas& canvas) override;
};

class ActivitySleepMode : public Activity {
public:
    Ref<SleepModeBattery> _battery;
    Ref<engine::Text> _dateTxt, _time, _currentStage, _gold;
    Ref<engine::PuppetView> _hero;
    Ref<Object> _hint;         // a hand that shows how to move the slider; plays after each touch
    Ref<SlideToUnlock> _anim;  // the slider that ends the sleep mode
    Task<> Initialize(Args args) override;
    void DidHide(Args args) override;
    DESCRIBE(ActivitySleepMode, _battery, _dateTxt, _time, _currentStage, _gold, _hero, _hint, _anim)

protected:
    void Created() override;
    void Frame(float seconds) override;

private:
    Task<> Refresh();
    engine::Life _lifetimeWhileShown{this};
    BigNumber _wonGold;
    double _lastTouch = 0;  // Game::UnscaledNow() at the last touch that Frame has noticed
};
