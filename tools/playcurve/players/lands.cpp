// The painted map: he sends to each land whoever gathers most there, claims at each visit and spends three fifths of the soul on lands,
// the rest on artifacts.
#include <algorithm>

#include "economy/money_service.h"
#include "growth/relics/artifact_service.h"
#include "heroes/hero_service.h"
#include "playcurve/feature_player.h"
#include "sidemodes/land/world_land_service.h"
#include "uikit/feature_gate.h"

namespace {

class LandPlayer : public FeaturePlayer {
    static WorldLandService& Lands() { return PlayerService::Of<WorldLandService>(); }
    static BigNumber Soul() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::soul); }

    engine::Task<> Return() override {
        if (!FeatureGate::IsOpen(FeatureType::world_land)) co_return;
        const BigNumber before = Soul();
        Lands().OnClaimIdleRewardAll();
        _forLands = _forLands + (Soul() - before) * 0.6f;
        while (Lands().ClaimWorldQuest().IsSuccess()) {}
        SendHeroes();
        RaiseLands();
        CareForArtifacts();
    }

    // The dearest land chooses first.
    static void SendHeroes() {
        std::vector<int> free;
        for (const auto& [hero, row] : Lands().Config().heroConfigMap)
            if (PlayerService::Of<HeroService>().IsHeroOwned(hero)) free.push_back(hero);
        for (int land = Lands().GetNewestLand(); land > 0 && !free.empty(); --land) {
            if (!Lands().IsHaveLand(land)) continue;
            const auto best = std::ranges::max_element(free, {}, [land](int hero) { return Lands().CalculateIdleSoulOfLandPerRound(land, 0, hero, false).GetValueInDouble(); });
            if (Lands().GetPlayerLand(land)->HeroBinding != *best) Lands().OnBindingHeroToLand(*best, land);
            free.erase(best);
        }
    }

    // Level for level the cheapest, among those where somebody works.
    void RaiseLands() {
        while (true) {
            int cheapest = 0;
            for (int land = 1; land <= Lands().GetNewestLand(); ++land) {
                const PlayerLand* there = Lands().GetPlayerLand(land);
                if (!there || !there->HasHero() || there->Level >= WorldLandConstant::LAND_LEVEL_MAX) continue;
                if (!cheapest || Lands().GetLandEnhanceCost(land) < Lands().GetLandEnhanceCost(cheapest)) cheapest = land;
            }
            const BigNumber cost = cheapest ? Lands().GetLandEnhanceCost(cheapest) : BigNumber();
            if (!cheapest || _forLands < cost || !Lands().OnEnhanceLand(cheapest).IsSuccess()) return;
            _forLands = _forLands - cost;
        }
    }

    // A new one is worth more to him than a level.
    void CareForArtifacts() const {
        auto& artifacts = PlayerService::Of<ArtifactService>();
        const auto canPay = [this](const BigNumber& cost) { return Soul() - _forLands >= cost; };
        for (const int id : artifacts.Config().GetAllId())
            if (!artifacts.IsOwned(id) && canPay(artifacts.ArtifactConfigData().GetArtifactBuyCost(id)) && artifacts.OnBuyArtifact(id).IsSuccess()) artifacts.Equip(id);
        BigNumber cost;
        for (const int id : artifacts.GetAllOwnedId())
            while (artifacts.GetEnhanceCost(id, cost) && canPay(cost) && artifacts.Enhance(id).IsSuccess()) {}
    }

    std::string Tell() override {
        if (!FeatureGate::IsOpen(FeatureType::world_land)) return {};
        return fmt::format("world {}, land {}", Lands().GetWorldLevel(), Lands().GetNewestLand());
    }

    BigNumber _forLands;
};
const TakesPart<LandPlayer> lands;

}  // namespace
