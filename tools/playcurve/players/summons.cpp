// Puts three gems of five into summons, each pool in its turn, and saves the rest for a hero. Turns the wheel once a day.
#include "economy/money_service.h"
#include "heroes/hero_service.h"
#include "playcurve/feature_player.h"
#include "shop/summon/gacha_service.h"
#include "shop/wheel/roulette_service.h"
#include "uikit/feature_gate.h"

namespace {

class SummonPlayer : public FeaturePlayer {
    engine::Task<> Return() override {
        PlayerService::Of<RouletteService>().CheckNewDay();
        if (FeatureGate::IsOpen(FeatureType::roulette)) PlayerService::Of<RouletteService>().SpinFree();
        co_return;
    }
    void Spend() override {
        if (!FeatureGate::IsOpen(FeatureType::shop)) return;
        auto& heroes = PlayerService::Of<HeroService>();
        for (const int id : {103, 105, 109})
            if (heroes.BuyHero(id).IsSuccess()) _saved = 0;
        auto& gacha = PlayerService::Of<GachaService>();
        while (PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger() - _saved >= 150) {
            do _pool = static_cast<GachaType>((static_cast<int>(_pool) + 1) % 3);
            while (_pool != GachaType::gear && !FeatureGate::IsOpen(GachaService::GetFeature(_pool)));
            std::vector<GachaResourceData> finds;
            if (!gacha.GachaPremium(_pool, finds).IsSuccess()) return;
            _saved += 100;
        }
    }
    std::string Tell() override {
        auto& gacha = PlayerService::Of<GachaService>();
        std::string pulls;
        for (const GachaType pool : {GachaType::gear, GachaType::skill, GachaType::pet}) pulls += fmt::format(" {}", gacha.GetNumberOfGacha(pool));
        return "pulls" + pulls;
    }
    GachaType _pool = GachaType::pet;
    int _saved = 0;
};
const TakesPart<SummonPlayer> summons;

}  // namespace
