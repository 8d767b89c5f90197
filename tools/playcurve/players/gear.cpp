// Equips the best gear and spends every copy on levels.
#include "heroes/gear/gear_service.h"
#include "playcurve/feature_player.h"
#include "uikit/unlock_feature_service.h"

namespace {

class GearPlayer : public FeaturePlayer {
    void SpendAndEquip() override {
        if (!Singleton::Of<UnlockFeatureService>().IsUnlocked(FeatureType::item)) return;
        auto& gear = PlayerService::Of<GearService>();
        for (const GearType type : {GearType::weapon, GearType::armor}) {
            gear.EnhanceAll(type);
            if (gear.CanEquipBetter(type)) gear.QuickEquip(type);
        }
    }
};
const RegisterFeaturePlayer<GearPlayer> gear;

}  // namespace
