// Takes the free booster of each kind (players know them as bouquets), and watches no ad for another.
#include "growth/boosters/booster_service.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

class BoosterPlayer : public FeaturePlayer {
    void SpendAndEquip() override {
        if (!FeatureGate::IsOpen(FeatureType::booster)) return;
        for (const auto& type : engine::EnumMembers<BoosterType>()) PlayerService::Of<BoosterService>().GetBoosterFree(type.value);
    }
};
const RegisterFeaturePlayer<BoosterPlayer> boosters;

}  // namespace
