// Raises each set of items as soon as the levels of its items allow it.
#include "heroes/linking/item_linking_service.h"
#include "playcurve/feature_player.h"

namespace {

class ItemSetPlayer : public FeaturePlayer {
    void SpendAndEquip() override {
        auto& sets = PlayerService::Of<ItemLinkingService>();
        for (const ItemLinkingType type : ITEM_LINKING_TYPES) {
            if (!sets.CanEnhanceAll(type)) continue;  // no set of this type can be raised, or the feature is locked
            for (const auto& [id, set] : sets.GetSets(type)) sets.EnhanceLinkingByTab(type, id);
        }
    }
};
const RegisterFeaturePlayer<ItemSetPlayer> sets;

}  // namespace
