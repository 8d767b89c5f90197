#include "home/sleep/activity_sleep_mode.h"

#include "analytics/trackers.h"
#include "campaign/campaign_helper.h"
#include "campaign/campaign_messages.h"
#include "campaign/campaign_service.h"
#include "engine/draw/repaint.h"
#include "engine/input.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"

// ---------------------------------------------------------------- the knob

void SliderUnlock::Initialize(float leftPos, float rightPos, std::function<void(float)> onDrag, std::function<void()> onEndDrag) {
    _leftPos = leftPos;
    _rightPos = rightPos;
    _onDrag = std::move(onDrag);
    _onEndDrag = std::move(onEndDrag);
    Move(_leftPos);
}

void SliderUnlock::Move(float x) {
    Owner().JumpTo({std::clamp(x, _leftPos, _rightPos), Owner().Position().y});
    if (_onDrag) _onDrag(Owner().Position().x);
}

void SliderUnlock::OnDown(const engine::PointerEvent&) { _dragStart = Owner().Position().x; }
void SliderUnlock::OnDrag(const engine::PointerEvent& e) { Move(_dragStart + e.position.x - e.start.x); }
void SliderUnlock::OnCancelled() { Move(_leftPos); }

void SliderUnlock::OnDragEnd(const engine::PointerEvent&) {
    const float x = Owner().Position().x;
    if (x < _rightPos) Move(_leftPos);
    else if (const auto unlock = _onEndDrag) unlock();
}

void SlideToUnlock::Initialize(std::function<void()> onUnlock) {
    const float width = Owner().Size().x;
    // While the knob rests its trail is empty, or it would look out beside the knob.
    _sliderUnlock->Initialize(
        PADDING_LEFT, width - PADDING_RIGHT, [this, width](float x) { _fillImage->amount = x > PADDING_LEFT ? x / width : 0; },
        std::move(onUnlock));
}

// ---------------------------------------------------------------- the screen

void SleepModeBattery::SetData() {
    const float level = GetGame().GetDevice().BatteryLevel();
    const engine::Color color = level <= 0.2f ? _lowBateryColor : _batteryNormalColor;
    _batteryIcon->color = _fillImage->color = _baterryValue->color = color;
    _fillImage->Owner().SetScale({std::max(0.f, level), 1});
    _baterryValue->Set(engine::Format("{0:0.##}%", {level * 100}));
}

void StillNight::Draw(engine::Canvas& canvas) { canvas.GetRepaint().MarkPaintedAsStatic(); }

void ActivitySleepMode::Created() {
    Sub(this, MessageId::campaign_gold_drop, [this](const Message& m) { _wonGold = _wonGold + m.As<GoldDropMessage>().goldEarn; });
}

Task<> ActivitySleepMode::Initialize(Args) {
    _wonGold = {};
    _lastTouch = GetGame().GetInput().LastTouch();
    _hint->SetActive(false);
    _hero->SetPuppet(fmt::format("character_spine_{}", PlayerService::Of<HeroService>().GetHeroUsing()));
    _hero->Player().Play(0, "idle", true);
    Refresh().Forget();
    _anim->Initialize([] {
        UIService::CloseSleepMode();
        FirebaseButtonClickTracker::LogButtonClick("main_menu", "unlock");
    });
    return {};
}

Task<> ActivitySleepMode::Refresh() {
    _lifetimeWhileShown.Restart();
    while (GetGame().IsPainted()) {
        _battery->SetData();
        const engine::DateTime now = GetGame().GetDevice().LocalNow();
        _dateTxt->Set(LocalizeService::GetLocalizedString(
            "sleep_date", {engine::Format("{0:dd}", {now}), engine::Format("{0:MM}", {now}), engine::Format("{0:yyyy}", {now})}));
        _time->Set(engine::Format("{0:HH}:{0:mm}", {now}));
        _currentStage->Set(CampaignHelper::GetLocalizeStage(PlayerService::Of<CampaignService>().GetCurrentStage()));
        _gold->Set(_wonGold.GetValueTextInNormal(false));
        co_await engine::Delay(engine::Scaled{1}, _lifetimeWhileShown);
    }
}

void ActivitySleepMode::Frame(float) {
    const double touched = GetGame().GetInput().LastTouch();
    if (std::exchange(_lastTouch, touched) == touched) return;
    _hint->SetActive(false);  // off and on again, so that the hint plays from the beginning
    _hint->SetActive(true);
}

void ActivitySleepMode::DidHide(Args args) {
    _lifetimeWhileShown.End();
    Pub(this, MessageId::sleep_mode_on_close);
    Activity::DidHide(args);
}
