#include "campaign/hud/gold_drop.h"

#include <cmath>

#include "battle/gameplay_mode.h"
#include "economy/money_service.h"
#include "engine/camera.h"
#include "engine/random.h"
#include "engine/templates.h"
#include "foundation/questions.h"
#include "foundation/sound/audio_utility.h"

static void PlayCoinSound() {
    SingleBehaviour::Of<Sound::SoundManager>().PlaySound(AudioUtility::GetAudioClip(AudioClipName::pickup_gold));
}

Task<> UIActivityGoldDrop::Initialize(Args) {
    Sub(this, MessageId::campaign_gold_drop, [this](const Message& m) { HandleOnGoldDrop(m.As<GoldDropMessage>()); });
    GetGame().AtQuit([me = Ref<UIActivityGoldDrop>(this)] {
        if (me) me->LandAllCoins();
    });
    return {};
}

void UIActivityGoldDrop::InitData(const BigNumber& goldEarn, engine::Vec2 startPos) {
    auto& chance = GetGame().GetRandom();
    const engine::Camera* camera = engine::Camera::Of(GetGame());
    const engine::Vec2 start = camera ? camera->ToScreen(startPos) : GetGame().GetOptions().screen / 2;
    const engine::Vec2 counter = Asked().goldCounter();
    const int count = chance.Range(3, 6);
    // Each coin is worth a whole number, the last one also the rest. Else the player could be a millionth short of a price that he seems to have.
    BigNumber share = goldEarn / count, left = goldEarn;
    share.ChangeUnitValue(UnitType::normal, std::floor(share.GetUnit(UnitType::normal)));
    for (int i = 0; i < count; ++i) {
        GoldDropFly* coin = GetElement();
        if (!coin) return PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, left);
        Object& place = coin->Owner();
        const auto here = [&place](engine::Vec2 screen) {
            place.SetWorldPosition(screen);
            return place.Position();
        };
        const engine::Vec2 target = here(counter), scatter = here(start + engine::Vec2(chance.Range(-5, 5), chance.Range(-5, 5)) * 10);
        here(start);
        coin->onArrival = i == 0 ? std::function<void()>(PlayCoinSound) : std::function<void()>();  // only the first coin makes a sound
        coin->InitData(i + 1 < count ? share : left, scatter, target);
        left = left - share;
    }
}

GoldDropFly* UIActivityGoldDrop::GetElement() {
    for (const auto& coin : _allDrops)
        if (coin && !coin->Owner().ActiveSelf()) return coin;
    Object* made = GetGame().GetTemplates().Copy(goldDrop->Owner(), &Owner(), false);
    if (!made) return nullptr;
    _allDrops.push_back(made->Get<GoldDropFly>());
    return _allDrops.back();
}

void UIActivityGoldDrop::LandAllCoins() {
    for (const auto& coin : _allDrops)
        if (coin) coin->OnFinish();
}

void UIActivityGoldDrop::Paused(bool paused) {
    if (paused) LandAllCoins();
}

// ---------------------------------------------------------------- a coin

void GoldDropFly::Created() {
    Sub(this, MessageId::on_enter_game_mode, [this](const Message& message) {
        if (message.As<GameplayMode>() == GameplayMode::mine) OnFinish();  // lands the coin, because the mine hides the gold counter
    });
}

void GoldDropFly::InitData(const BigNumber& goldEarn, engine::Vec2 firstTarget, engine::Vec2 targetPosition) {
    Owner().SetActive(true);
    goldContain = goldEarn;
    _flying = true;
    const float seconds = GetGame().GetRandom().Range(0.45f, 0.75f);
    _flight = engine::MoveTo(Owner(), firstTarget, engine::Scaled{seconds});
    if (look) Toss(seconds);
    _flight.Then([this, targetPosition] {
        _flight = engine::MoveTo(Owner(), targetPosition, engine::Scaled{0.7}, {.ease = engine::EaseType::QuadraticEaseIn});
        _flight.Then([this] {
            OnFinish();
            if (const auto arrival = onArrival) arrival();
        });
    });
}

// Throws the coin up, turning over and over, for the first part of its flight.
void GoldDropFly::Toss(float seconds) {
    constexpr float kFullTurns = 12.566f;
    const float height = 260 * seconds;
    engine::Animate(Owner(), 0, 1, engine::Scaled{seconds},
        [this, height](float t) {
            look->SetPosition({0, 4 * height * t * (1 - t)});
            look->SetScale({std::cos(kFullTurns * t), 1});
        },
        {.ease = engine::EaseType::Linear});
}

void GoldDropFly::OnFinish() {
    if (!std::exchange(_flying, false)) return;
    _flight.Stop();
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::gold, goldContain);
    Owner().SetActive(false);
}
