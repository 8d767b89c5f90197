// The mask table: he holds what is good as long as he has orbs, draws whenever he has keys, and puts up what is better on the whole.
#include <algorithm>

#include "economy/money_service.h"
#include "growth/traits/trait_service.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

class TraitPlayer : public FeaturePlayer {
    static TraitService& Table() { return PlayerService::Of<TraitService>(); }

    // How much of the best there is; what only helps a little counts half.
    static float Worth(const PlayerTrait& trait) {
        const auto& config = Table().TraitConfig();
        const EffectData effect = Table().GetTraitEffectData(trait);
        const bool isStrong = effect.effectType != EffectType::campaign_gold_earn && effect.effectTargetId != static_cast<int>(StatType::critical_chance) && effect.effectTargetId != static_cast<int>(StatType::attack_speed);
        return trait.Value / config.GetTraitBuffDetail(trait.ID, TraitRarity::SS)->maxEffectValue * (isStrong ? 1.f : 0.5f);
    }
    static float Total(bool withNew) {
        float sum = 0;
        for (const auto& [slot, trait] : Table().GetShowTraits(withNew)) sum += Worth(trait);
        return sum;
    }

    static void LockTheBest() {
        std::vector<PlayerTrait> masks;
        for (const auto& [slot, trait] : Table().GetShowTraits(false)) {
            if (trait.TraitLocked) Table().ChangeLockTraitStatus(slot);
            masks.push_back(trait);
        }
        std::ranges::sort(masks, [](const PlayerTrait& a, const PlayerTrait& b) { return Worth(a) > Worth(b); });
        int orbs = PlayerService::Of<MoneyService>().GetMoney(MoneyType::trait_orb).GetValueInInteger();
        for (const PlayerTrait& mask : masks)
            if (Worth(mask) > 0.25f && Table().CanLockTrait() && orbs-- > 0) Table().ChangeLockTraitStatus(mask.Slot);
    }

    void Spend() override {
        if (!FeatureGate::IsOpen(FeatureType::trait)) return;
        while (PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::trait_key, Table().TraitPointRequire())) {
            LockTheBest();
            if (!Table().TryRollNewTraits()) return;
            if (Total(true) > Total(false)) Table().UpdateTraits();
        }
    }

    std::string Tell() override { return FeatureGate::IsOpen(FeatureType::trait) ? fmt::format("masks {:.2f} at level {}", Total(false), Table().CurrentTraitLevel()) : ""; }
};
const TakesPart<TraitPlayer> traits;

}  // namespace
