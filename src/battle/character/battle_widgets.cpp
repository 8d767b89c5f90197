#include "battle/character/battle_widgets.h"

#include "battle/gameplay_mode.h"
#include "economy/money_service.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"

using engine::Scaled;

void BackgroundStatic::LateFrame(float) {
    if (const engine::Camera* camera = engine::Camera::Of(GetGame())) Owner().SetWorldPosition({camera->Owner().WorldPosition().x, Owner().WorldPosition().y}, false);
}

// ---------------------------------------------------------------- health

void UiHealthBar::Created() {
    _defaultScale = health->Scale();
    if (const auto* character = Owner().GetAbove<CharacterBridge>()) _characterInstanceId = character->InstanceId();
    Sub(this, MessageId::character_health_change, [this](const Message& message) {
        if (const auto& change = message.As<HealthBarChangeMessage>(); change.InstanceId == _characterInstanceId) OnHealthChange(change);
    });
}

void UiHealthBar::Enabled() {
    _sequence.Stop();  // of a former life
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

// ---------------------------------------------------------------- numbers

namespace {
struct AsideNumbers { int shown = 0; };
}  // namespace

bool TextHpInGame::IsRoomForAside() { return Singleton::Of<AsideNumbers>().shown < 16; }

void TextHpInGame::Disabled() {
    if (std::exchange(_isAside, false)) --Singleton::Of<AsideNumbers>().shown;
}

void TextHpInGame::InitData(const BigNumber& amount, bool isCritical, bool isAside) {
    if (_isAside = isAside; isAside) ++Singleton::Of<AsideNumbers>().shown;
    healthTxt->Set(amount.GetValueTextInNormal());
    healthTxt->color = isCritical ? criticalColor : normalColor;
    criticalObj->SetActive(isCritical);
    const Vec2 start = Owner().Position();
    const Vec2 end = start + Vec2{_chance.Range(1.0f, 1.5f), 1};
    Owner().SetActive(true);
    const float size = (isCritical ? criticalScale : 1) * (isAside ? asideScale : 1);
    Owner().SetScale(Owner().Scale() * size);
    ScaleTo(Owner(), targetScale * size, Scaled{0.5}, {.ease = engine::EaseType::BackEaseOut});
    JumpTo(Owner(), end, _chance.Range(0.25f, 0.75f), 1, Scaled{_chance.Range(0.75f, 1.0f)}).Then([this] { SingleBehaviour::Of<PoolService>().DeSpawn(this); });
}

// ---------------------------------------------------------------- coins

void GoldDropFly::Created() {
    Sub(this, MessageId::on_enter_game_mode, [this](const Message& message) {
        if (message.As<GameplayMode>() == GameplayMode::mine) OnFinish();  // the purse is out of sight there
    });
}

void GoldDropFly::InitData(const BigNumber& goldEarn, Vec2 firstTarget, Vec2 targetPosition) {
    Owner().SetActive(true);
    goldContain = goldEarn;
    _flying = true;
    const float seconds = GetGame().Chance().Range(0.45f, 0.75f);
    _flight = MoveTo(Owner(), firstTarget, Scaled{seconds});
    if (look) Toss(seconds);
    _flight.Then([this, targetPosition] {
        _flight = MoveTo(Owner(), targetPosition, Scaled{0.7}, {.ease = engine::EaseType::QuadraticEaseIn});
        _flight.Then([this] {
            OnFinish();
            if (const auto arrival = onArrival) arrival();
        });
    });
}

// It leaps up, turning over and over, before it flies on.
void GoldDropFly::Toss(float seconds) {
    constexpr float kFullTurns = 12.566f;
    const float height = 260 * seconds;
    Animate(Owner(), 0, 1, Scaled{seconds}, [this, height](float t) {
        look->SetPosition({0, 4 * height * t * (1 - t)});
        look->SetScale({std::cos(kFullTurns * t), 1});
    }, {.ease = engine::EaseType::Linear});
}

void GoldDropFly::OnFinish() {
    if (!std::exchange(_flying, false)) return;
    _flight.Stop();
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, goldContain);
    Owner().SetActive(false);
}
