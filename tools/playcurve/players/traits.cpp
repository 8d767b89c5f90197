// Plays the traits (masks): locks the good ones as long as there are orbs, rolls new ones whenever there are keys, and keeps them if they are better
// on the whole.
#include <algorithm>

#include "economy/money_service.h"
#include "growth/traits/trait_service.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

class TraitPlayer : public FeaturePlayer {
    static TraitService& Table() { return PlayerService::Of<TraitService>(); }

    // How much a bonus is worth to the player: attack most, for most bosses win because time runs out; health counts less, and the rest helps a
    // little.
    static float Worth(const EffectData& effect) {
        const auto stat = effect.effectType == EffectType::stat_change ? static_cast<StatType>(effect.effectTargetId) : StatType::none;
        return effect.effectValue * (stat == StatType::attack            ? 1
                                        : stat == StatType::health       ? 0.4f
                                        : stat == StatType::health_regen ? 0.03f
                                                                         : 0.3f);
    }
    static float Worth(const PlayerTrait& trait) { return Worth(Table().GetTraitEffectData(trait)); }
    static float TotalWorth(bool withNew) {  // of the masks on all stands; withNew: with the newly rolled ones
        float sum = 0;
        std::map<TraitSynergy, int> races;
        for (const auto& [slot, trait] : Table().GetShowTraits(withNew)) sum += Worth(trait), ++races[trait.TraitSynergy];
        for (const auto& [race, count] : races)
            for (const EffectData& together : Table().TraitConfig().GetActiveEffectDataFromSynergy(race, count)) sum += Worth(together);
        return sum;
    }

    // Locks the most valuable masks, so that the next roll does not replace them. At each roll a locked mask costs an orb.
    static void LockBestTraits() {
        std::vector<PlayerTrait> masks;
        for (const auto& [slot, trait] : Table().GetShowTraits(false)) {
            if (trait.TraitLocked) Table().ChangeLockTraitStatus(slot);
            masks.push_back(trait);
        }
        std::ranges::sort(masks, [](const PlayerTrait& a, const PlayerTrait& b) { return Worth(a) > Worth(b); });
        int orbs = PlayerService::Of<MoneyService>().GetMoney(MoneyType::trait_orb).GetValueInInteger();
        for (const PlayerTrait& mask : masks)
            if (Worth(mask) > 0.05f && Table().CanLockTrait() && orbs-- > 0) Table().ChangeLockTraitStatus(mask.Slot);
    }

    void SpendAndEquip() override {
        if (!FeatureGate::IsOpen(FeatureType::trait)) return;
        while (PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::trait_key, Table().TraitPointRequire())) {
            LockBestTraits();
            if (!Table().TryRollNewTraits()) return;
            if (TotalWorth(true) > TotalWorth(false)) Table().UpdateTraits();
        }
    }

    std::string DescribeProgress() override {
        return FeatureGate::IsOpen(FeatureType::trait)
                   ? fmt::format("masks {:.2f} at level {}", TotalWorth(false), Table().CurrentTraitLevel())
                   : "";
    }
};
const RegisterFeaturePlayer<TraitPlayer> traits;

}  // namespace
