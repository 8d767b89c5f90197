#pragma once
// The small pieces of the home screen: signs, sparkles, things to drag.
#include <cmath>

#include "economy/resource_item.h"
#include "foundation/ui/ui_service.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"

// How many of one kind of trait are worn.
class ItemViewIconUI : public engine::Component {
public:
    std::string traitSynergy;  // the member's name
    engine::Color activeColor, disableColor;
    float disableAlpha = 0.5f;
    Ref<Image> _imageIcon;
    Ref<Text> _quantity;
    Ref<engine::Button> btnShowSynergyDetail;
    DESCRIBE(ItemViewIconUI, traitSynergy, activeColor, disableColor, disableAlpha, _imageIcon, _quantity, btnShowSynergyDetail)
    void SetData(int quantity);

protected:
    void Started() override;
};

// A text whose <link=address> parts open in the browser.
class ClickableTextMeshPro : public engine::Touchable {
public:
    DESCRIBE(ClickableTextMeshPro)
    void OnClick(const engine::PointerEvent& e) override;
};

// A sparkle wherever a finger comes down. It stands in front of everything and is never in the way.
class ActivityTouchEffect : public Activity {
public:
    Ref<Object> touchEffect;  // hides itself when it has played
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

// A paper that is as high as the window lets it, but no higher than what lies on it.
class NoHigher : public engine::Component {
public:
    float height = 0;
    DESCRIBE(NoHigher, height)

protected:
    void Created() override { _usual = Owner().SizeDelta().y; }
    void Enabled() override { Fit(); }
    void LateFrame(float) override { Fit(); }

private:
    void Fit();
    float _usual = 0;
};

// Turns for as long as it is seen.
class Spinner : public engine::Component {
public:
    float speed = -260;  // degrees a second
    DESCRIBE(Spinner, speed)

protected:
    void Frame(float seconds) override { Owner().SetRotation(std::fmod(Owner().Rotation() + speed * seconds, 360.f)); }
};

class UISurpriseGiftBtn : public engine::Component {
public:
    Ref<BaseButtonUI> iconBtn;
    Ref<TimeRemainUI> timeRemainUi;
    DESCRIBE(UISurpriseGiftBtn, iconBtn, timeRemainUi)
    void LoadData();

protected:
    void Created() override;
    void Enabled() override { LoadData(); }
};

// A piece that is dragged to its place; it lies over all others meanwhile.
class ToggleButtonUI : public engine::Toggle {
public:
    int32_t _minSortOder = 2001;
    DESCRIBE(ToggleButtonUI, _minSortOder)
    bool WantsDrag() const override { return true; }
    void OnDragBegin(const engine::PointerEvent& e) override;
    void OnDrag(const engine::PointerEvent& e) override;
    void OnDragEnd(const engine::PointerEvent& e) override;
    void OnCancelled() override;

private:
    int _order = 0;
    bool _dragging = false;
};
