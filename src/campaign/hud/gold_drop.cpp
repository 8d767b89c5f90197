#include "campaign/hud/gold_drop.h"

#include <cmath>

#include "economy/money_service.h"
#include "engine/random.h"
#include "engine/templates.h"
#include "foundation/questions.h"
#include "foundation/sound/audio_utility.h"

static void ClinkOfGold() { SingleBehaviour::Of<Sound::SoundManager>().PlaySound(AudioUtility::GetAudioClip(AudioClipName::pickup_gold)); }

Task<> UIActivityGoldDrop::Initialize(Args) {
    Sub(this, MessageId::campaign_gold_drop, [this](const Message& m) { HandleOnGoldDrop(m.As<GoldDropMessage>()); });
    GetGame().AtQuit([me = Ref<UIActivityGoldDrop>(this)] {
        if (me) me->LandAll();
    });
    return {};
}

void UIActivityGoldDrop::InitData(const BigNumber& goldEarn, engine::Vec2 startPos) {
    auto& chance = GetGame().Chance();
    const engine::Camera* camera = engine::Camera::Of(GetGame());
    const engine::Vec2 start = camera ? camera->ToScreen(startPos) : GetGame().GetOptions().screen / 2;
    const engine::Vec2 counter = Asked().goldCounter();
    const int count = chance.Range(3, 6);
    // Whole coins, and the last one brings what is left: a purse that is a millionth short shows a price that it cannot pay.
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
        coin->onArrival = i == 0 ? std::function<void()>(ClinkOfGold) : std::function<void()>();  // one of them is heard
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

void UIActivityGoldDrop::LandAll() {
    for (const auto& coin : _allDrops)
        if (coin) coin->OnFinish();
}

void UIActivityGoldDrop::Paused(bool paused) {
    if (paused) LandAll();
}
