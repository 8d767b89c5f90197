// Plays the lands of the world map: sends to each land the hero who gathers most there, claims the soul at each visit, and spends three fifths of it
// on lands and the rest on artifacts.
#include <algorithm>

#include "economy/money_service.h"
#include "foundation/questions.h"
#include "growth/relics/artifact_service.h"
#include "heroes/hero_service.h"
#include "playcurve/feature_player.h"
#include "sidemodes/land/world_land_service.h"
#include "uikit/feature_gate.h"

namespace {

class LandPlayer : public FeaturePlayer {
    static WorldLandService& Lands() { return PlayerService::Of<WorldLandService>(); }
    static BigNumber Soul() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::soul); }

    engine::Task<> ClaimAndPlay() override {
        if (!FeatureGate::IsOpen(FeatureType::world_land)) co_return;
        Lands().OnClaimIdleRewardAll();
        SendHeroes();
        BuyLandLevels();
        BuyArtifacts();
    }

    // Sends a free hero to each land. The newest land chooses first.
    static void SendHeroes() {
        std::vector<int> free;
        for (const auto& [hero, row] : Lands().Config().heroConfigMap)
            if (PlayerService::Of<HeroService>().IsHeroOwned(hero)) free.push_back(hero);
        for (int land = Lands().GetNewestLand(); land > 0 && !free.empty(); --land) {
            if (!Lands().IsHaveLand(land)) continue;
            const auto best = std::ranges::max_element(
                free, {}, [land](int hero) { return Lands().CalculateIdleSoulOfLandPerRound(land, 0, hero, false).GetValueInDouble(); });
            if (Lands().GetPlayerLand(land)->HeroBinding != *best) Lands().OnBindingHeroToLand(*best, land);
            free.erase(best);
        }
    }

    // The soul that may still be spent on lands: three fifths of all soul that was ever claimed, less what the lands have cost so far. How much
    // was claimed is worked out from the world's experience.
    static BigNumber SoulForLands() {
        int64_t exp = Lands().GetWorldExpByWorldMaxExp().first;
        for (int level = 1; level <= Lands().GetWorldLevel(); ++level) exp += Lands().Config().GetWorldLevelData(level)->expRequire;
        BigNumber left = BigNumber(UnitType::normal, exp * WorldLandConstant::SOUL_CONVERT_MULTIPLIER) * 0.6f;
        for (const auto& [id, row] : Lands().Config().landDataMap)
            for (int level = Lands().IsHaveLand(id) ? Lands().GetPlayerLand(id)->Level : 0; level > 0; --level)
                left = left - row.GetEnhanceCost(level);
        return left;
    }

    // Raises the land that the world's quest asks for, since the quest pays half of it. Without a quest it is the newest.
    static void BuyLandLevels() {
        while (true) {
            while (Lands().ClaimWorldQuest().IsSuccess()) {}
            const auto& quest = Lands().GetWorldQuest();
            const int land = quest.BaseQuest ? quest.BaseQuest->Data().targetId : Lands().GetNewestLand();
            if (SoulForLands() < Lands().GetLandEnhanceCost(land) || !Lands().OnEnhanceLand(land).IsSuccess()) return;
        }
    }

    // Buys every artifact that is for sale, then levels. While one is too expensive, no level is bought.
    static void BuyArtifacts() {
        auto& artifacts = PlayerService::Of<ArtifactService>();
        const auto canPay = [](const BigNumber& cost) { return Soul() - SoulForLands() >= cost; };
        for (const int id : artifacts.Config().GetAllId()) {
            const auto* sold = artifacts.IsOwned(id) ? nullptr : artifacts.ArtifactConfigData().GetUnlockData(id);
            if (!sold || Asked().landLevel(sold->landIdRequire).value_or(0) < sold->landLevelRequire) continue;
            if (!canPay(artifacts.ArtifactConfigData().GetArtifactBuyCost(id)) || !artifacts.OnBuyArtifact(id).IsSuccess()) return;
            artifacts.Equip(id);
        }
        BigNumber cost;
        for (const int id : artifacts.GetAllOwnedId())
            while (artifacts.GetEnhanceCost(id, cost) && canPay(cost) && artifacts.Enhance(id).IsSuccess()) {}
    }

    std::string DescribeProgress() override {
        if (!FeatureGate::IsOpen(FeatureType::world_land)) return {};
        std::string levels;
        for (int land = 1; land <= Lands().GetNewestLand(); ++land) levels += fmt::format(" {}", Asked().landLevel(land).value_or(0));
        return fmt::format("world {}, lands{}, {} artifacts", Lands().GetWorldLevel(), levels,
            PlayerService::Of<ArtifactService>().GetAllOwnedId().size());
    }
};
const RegisterFeaturePlayer<LandPlayer> lands;

}  // namespace
