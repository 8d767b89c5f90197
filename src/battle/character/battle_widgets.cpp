#include "battle/character/battle_widgets.h"

#include <algorithm>

#include "battle/manager_mode_base.h"
#include "engine/draw/canvas.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"
#include "uikit/stage_window.h"

using engine::Scaled;

void BackgroundStatic::LateFrame(float) {
    if (const engine::Camera* camera = engine::Camera::Of(GetGame()))
        Owner().SetWorldPosition({camera->Owner().WorldPosition().x, Owner().WorldPosition().y}, false);
}

// ---------------------------------------------------------------- health bar

void UiHealthBar::Created() {
    _defaultScale = health->Scale();
    if (const auto* character = Owner().GetAbove<CharacterBridge>()) _characterInstanceId = character->InstanceId();
    Sub(this, MessageId::character_health_change, [this](const Message& message) {
        if (const auto& change = message.As<HealthBarChangeMessage>(); change.InstanceId == _characterInstanceId) OnHealthChange(change);
    });
}

void UiHealthBar::Enabled() {
    _sequence.Stop();  // the bar may still be shrinking from the fighter's former life
    container->SetActive(alwaysShow);
    _currentPercent = 1;
}

void UiHealthBar::OnHealthChange(const HealthBarChangeMessage& message) {
    const float percent = message.CurrentHealthPercent;
    const Vec2 scale{_defaultScale.x * percent, _defaultScale.y};
    health->SetScale(scale);
    _sequence.Stop();
    if (percent >= _currentPercent) {
        fakeHealth->SetScale(scale);
    } else {
        container->SetActive(true);
        _sequence = ScaleTo(*fakeHealth, scale, Scaled{0.5});
        if (percent <= 0) _sequence.Then([this] { container->SetActive(false); });
    }
    _currentPercent = percent;
}

// Lowers a bar that the HUD above the stage would hide. This is done while drawing, because only then has the camera moved to its place for
// this frame.
void UiHealthBar::Draw(engine::Canvas& canvas) {
    const auto* stage = StageWindow::Of(GetGame());
    if (!stage) return;
    const engine::Matrix place = canvas.Current();
    const float hidden = place.Bounds(Owner().LocalRect()).Top() - stage->FreeArea().Top();
    if (hidden > 0) canvas.Transform(engine::Matrix::Move({0, -hidden / place.MeanScale()}));
}

// ---------------------------------------------------------------- damage numbers

namespace {

// The damage numbers that are on the screen now.
struct VisibleNumbers {
    struct Number {
        const TextHpInGame* who;  // the widget that shows the number
        engine::Rect room;        // the area that the number covers, in units of the world
        double until;             // the game time at which the number disappears
    };
    std::vector<Number> shownNumbers;
    Ref<TextHpInGame> large;  // the number of the last critical hit, which stands above the foe
};

engine::Rect RectAround(Vec2 middle, Vec2 size) { return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y}; }

// The place closest to `middle` at which something of this size is wholly within `air`; centred where it is too large.
Vec2 PlaceWithin(const engine::Rect& air, Vec2 middle, Vec2 size) {
    const auto keep = [](float at, float low, float high) { return low < high ? std::clamp(at, low, high) : (low + high) / 2; };
    const engine::Rect inner = engine::Rect::FromCorners(air.Low() + size / 2, air.High() - size / 2);
    return {keep(middle.x, inner.x, inner.Right()), keep(middle.y, inner.y, inner.Top())};
}

}  // namespace

void TextHpInGame::Disabled() {
    auto& [shownNumbers, large] = Singleton::Of<VisibleNumbers>();
    std::erase_if(shownNumbers, [this](const auto& number) { return number.who == this; });
    if (large.Get() == this) large = nullptr;
}

engine::Rect TextHpInGame::FreeArea() const {
    const auto* camera = engine::Camera::Of(GetGame());
    if (!camera) return RectAround({}, {1e6f, 1e6f});
    const auto* stage = StageWindow::Of(GetGame());
    const engine::Rect seen = stage ? stage->FreeArea() : engine::Rect::FromCorners({}, GetGame().GetOptions().screen);
    Vec2 low = camera->ToWorld(seen.Low());
    if (const ManagerModeBase* mode = ManagerModeBase::instance; mode && mode->Player)
        low.x = std::max(low.x, mode->Player->Position().x + heroKeeps);
    return engine::Rect::FromCorners(low, camera->ToWorld(seen.High()));
}

void TextHpInGame::InitData(const BigNumber& amount, bool isCritical, bool isAside, bool isTaken) {
    healthTxt->Set(amount.GetValueTextInNormal());
    healthTxt->color = isTaken ? takenColor : isCritical ? criticalColor : normalColor;
    criticalObj->SetActive(isCritical && !isTaken);
    Owner().SetActive(true);
    Owner().alpha = 1;
    Owner().SetScale(targetScale * 0.3f);
    constexpr int kAboveFighters = 50;
    Owner().order = kAboveFighters + (isTaken ? -1 : isCritical && !isAside ? 1 : 0);
    const Vec2 blow = Owner().Position();
    if (isTaken) {
        ScaleTo(Owner(), targetScale * takenScale, Scaled{0.2}, {.ease = engine::EaseType::BackEaseOut});
        MoveTo(Owner(), blow + drift * _random.Range(0.8f, 1.2f), Scaled{seconds.y}, {.ease = engine::EaseType::QuadraticEaseIn});
        FadeOut(seconds.y);
    } else if (isCritical && !isAside) {
        ShowLargeNumber(blow);
    } else {
        FanOut(blow);
    }
}

void TextHpInGame::ShowLargeNumber(Vec2 blow) {
    auto& [shownNumbers, large] = Singleton::Of<VisibleNumbers>();
    const Vec2 scale = targetScale * criticalScale, size = healthTxt->Measure() * scale / Object::kUnit;
    const Vec2 place = PlaceWithin(FreeArea(), blow + above, size);
    TextHpInGame* before = std::exchange(large, this);
    shownNumbers.push_back({this, RectAround(place, size), GetGame().ScaledNow() + seconds.y});
    ScaleTo(Owner(), scale, Scaled{0.15}, {.ease = engine::EaseType::BackEaseOut});
    MoveTo(Owner(), place, Scaled{0.1}, {.ease = engine::EaseType::CubicEaseOut});
    FadeOut(seconds.y);
    if (before && before != this && before->Owner().IsActive()) before->FanOut(blow);
}

// Sends the number to the free place closest to the fan's middle, behind the foe rather than in front of him. If none is free, to the one
// whose number disappears next.
void TextHpInGame::FanOut(Vec2 blow) {
    auto& shownNumbers = Singleton::Of<VisibleNumbers>().shownNumbers;
    const double now = GetGame().ScaledNow();
    const engine::Rect air = FreeArea();
    const Vec2 middle = PlaceWithin(air, blow + fan, field);
    std::erase_if(shownNumbers, [this](const auto& number) { return number.who == this; });
    Vec2 best;
    double least = 1e18;
    for (int up = -2; up <= 5; ++up)
        for (int aside = -4; aside <= 4; ++aside) {
            const Vec2 place = PlaceWithin(air, middle + field * Vec2{static_cast<float>(aside), static_cast<float>(up)}, field);
            const Vec2 way = place - middle;
            double cost = (way.x < 0 ? 4 : 1) * way.x * way.x + 3 * way.y * way.y;
            for (const auto& number : shownNumbers)
                if (number.room.Overlaps(RectAround(place, field * 0.98f))) cost += 100 + 1000 * std::max(0.0, number.until - now);
            if (cost < least) least = cost, best = place;
        }
    shownNumbers.push_back({this, RectAround(best, field), now + seconds.x});
    engine::StopTweens(Owner());
    ScaleTo(Owner(), targetScale * lightScale, Scaled{0.06}, {.ease = engine::EaseType::QuadraticEaseOut});
    MoveTo(Owner(), best, Scaled{0.12}, {.ease = engine::EaseType::CubicEaseOut});
    FadeOut(seconds.x);
}

void TextHpInGame::FadeOut(float lasts) {
    constexpr float kFade = 0.3f;  // the share of a number's time on the stage in which the number fades out
    FadeTo(Owner(), 0, Scaled{lasts * kFade}, {.delay = lasts * (1 - kFade)}).Then([this] {
        SingleBehaviour::Of<PoolService>().DeSpawn(this);
    });
}
