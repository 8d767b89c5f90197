// Puts three gems of five into summons, each pool in its turn, and saves the rest for a hero; a quest that asks for a pool comes first. Turns the wheel once a day.
#include "economy/money_service.h"
#include "heroes/hero_service.h"
#include "playcurve/feature_player.h"
#include "shop/summon/gacha_service.h"
#include "shop/wheel/roulette_service.h"
#include "social/quests/quest_service.h"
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
        bool isSaving = false;
        for (const int id : {103, 105, 109}) {
            if (heroes.BuyHero(id).IsSuccess()) _saved = 0;
            isSaving |= !heroes.IsHeroOwned(id);
        }
        auto& gacha = PlayerService::Of<GachaService>();
        for (;;) {
            const int asked = PoolOfQuest();
            if (PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger() - (asked < 0 && isSaving ? _saved : 0) < 150)
                break;
            if (asked >= 0) _pool = static_cast<GachaType>(asked);
            else do
                    _pool = static_cast<GachaType>((static_cast<int>(_pool) + 1) % 3);
                while (_pool != GachaType::gear && !FeatureGate::IsOpen(GachaService::GetFeature(_pool)));
            std::vector<GachaResourceData> finds;
            if (!gacha.GachaPremium(_pool, finds).IsSuccess()) return;
            _saved += 100;
        }
    }
    static int PoolOfQuest() {
        QuestService& quests = PlayerService::Of<QuestService>();
        const QuestDataConfig* row =
            quests.IsCurrentMainQuestClaimable() ? nullptr : quests.GetMainQuestDataConfig(quests.GetCurrentMainQuestId());
        return row && row->questData.questType == QuestType::summon ? QuestHelper::PoolOf(row->questData.questTarget) : -1;
    }
    std::string Tell() override {
        auto& gacha = PlayerService::Of<GachaService>();
        std::string pulls;
        for (const GachaType pool : {GachaType::gear, GachaType::skill, GachaType::pet})
            pulls += fmt::format(" {}", gacha.GetNumberOfGacha(pool));
        return "pulls" + pulls;
    }
    static inline GachaType _pool = GachaType::pet;
    static inline int _saved = 0;
};
const TakesPart<SummonPlayer> summons;

}  // namespace
