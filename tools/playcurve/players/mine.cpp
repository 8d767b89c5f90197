// Plays the mine: claims what is free, recruits the hero Cadenza first, then buys whatever the market has for the crystals.
#include "economy/money_service.h"
#include "playcurve/feature_player.h"
#include "sidemodes/mine/miner_service.h"
#include "uikit/feature_gate.h"

namespace {

class MinePlayer : public FeaturePlayer {
    static MinerService& Mine() { return PlayerService::Of<MinerService>(); }
    static constexpr int kHeroCadenza = 113;

    engine::Task<> ClaimAndPlay() override {
        if (!FeatureGate::IsOpen(FeatureType::mine)) co_return;
        while (Mine().GetPlayMineType() == PlayMineType::Free) Mine().ClaimIdleReward([](bool) {});
        Mine().OnClaimRecruitHero(kHeroCadenza);
        const bool isWon = Mine().GetPlayerHeroRecruit(kHeroCadenza).HeroRecruitState == MinerHeroRecruitState::done;
        const auto& row = *Mine().Config().heroRecruitMap.Find(kHeroCadenza);
        if (!isWon && !Mine().IsHaveAnyHeroRecruiting() && HasCrystals(row.cost)) Mine().OnRecruitHero(kHeroCadenza);
        if (!isWon) co_return;
        const std::vector<PlayerMinerMarketItem> offers = Mine().GetMarketItems();
        for (const PlayerMinerMarketItem& item : offers)
            if (!item.IsSold && HasCrystals(item.Cost)) Mine().OnMarketItemPurchase(item);
    }
    static bool HasCrystals(int crystals) { return PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::crystal, crystals); }
    std::string DescribeProgress() override {
        return fmt::format("mine level {}, {} runs", Mine().MineLevel(), Mine().GetPlayerHeroRecruit(kHeroCadenza).HeroRecruitNumber);
    }
};
const RegisterFeaturePlayer<MinePlayer> mine;

}  // namespace
