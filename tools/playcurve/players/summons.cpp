// Spends three of every five gems on summons, from each pool in turn, and saves the rest for a hero. A quest that asks for gems gets what it asks
// for. Turns the wheel once a day.
#include "economy/money_service.h"
#include "heroes/hero_service.h"
#include "playcurve/feature_player.h"
#include "shop/summon/gacha_service.h"
#include "shop/wheel/roulette_service.h"
#include "social/quests/quest_service.h"
#include "uikit/feature_gate.h"

namespace {

// Plays the summons and the wheel for the simulated player.
class SummonPlayer : public FeaturePlayer {
    engine::Task<> ClaimAndPlay() override {
        PlayerService::Of<RouletteService>().CheckNewDay();
        if (FeatureGate::IsOpen(FeatureType::roulette)) PlayerService::Of<RouletteService>().SpinFree();
        co_return;
    }
    void SpendAndEquip() override {
        if (!FeatureGate::IsOpen(FeatureType::shop)) return;
        if (!person->savesGems) return SpendAllOnGear();
        auto& heroes = PlayerService::Of<HeroService>();
        bool isSaving = false;
        for (const int id : {103, 105, 109}) {
            if (heroes.BuyHero(id).IsSuccess()) _savedGems = 0;
            isSaving |= !heroes.IsHeroOwned(id);
        }
        auto& gacha = PlayerService::Of<GachaService>();
        std::vector<GachaResourceData> finds;
        while (DoesQuestNeedSummons() && gacha.GachaNormal(NextPool(), finds).IsSuccess()) {}
        while (PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger() - (isSaving ? _savedGems : 0) >= 150) {
            if (!gacha.GachaPremium(NextPool(), finds).IsSuccess()) return;
            _savedGems += 100;
        }
    }
    static GachaType NextPool() {
        do _pool = static_cast<GachaType>((static_cast<int>(_pool) + 1) % 3);
        while (_pool != GachaType::gear && !FeatureGate::IsOpen(GachaService::GetFeature(_pool)));
        return _pool;
    }
    static void SpendAllOnGear() {
        auto& gacha = PlayerService::Of<GachaService>();
        std::vector<GachaResourceData> finds;
        while (gacha.GachaPremium(GachaType::gear, finds).IsSuccess() || gacha.GachaNormal(GachaType::gear, finds).IsSuccess()) {}
    }
    static bool DoesQuestNeedSummons() {
        QuestService& quests = PlayerService::Of<QuestService>();
        const QuestDataConfig* row =
            quests.IsCurrentMainQuestClaimable() ? nullptr : quests.GetMainQuestDataConfig(quests.GetCurrentMainQuestId());
        return row && (row->questData.questType == QuestType::summon_event || row->questData.questType == QuestType::use_currency);
    }
    std::string DescribeProgress() override {
        auto& gacha = PlayerService::Of<GachaService>();
        std::string pulls;
        for (const GachaType pool : {GachaType::gear, GachaType::skill, GachaType::pet})
            pulls += fmt::format(" {}", gacha.GetNumberOfGacha(pool));
        return "pulls" + pulls;
    }
    static inline GachaType _pool = GachaType::pet;  // the pool of the last summons; NextPool() moves on to the next
    static inline int _savedGems = 0;                // gems put aside for the next hero: 100 more with each premium summons
};
const RegisterFeaturePlayer<SummonPlayer> summons;

}  // namespace
