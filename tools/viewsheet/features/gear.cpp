#include "heroes/collectible/collectible_ladder.h"
#include "heroes/gear/gear_service.h"
#include "heroes/linking/item_linking_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress gear([] {
    auto& gear = PlayerService::Of<GearService>();
    for (const GearType type : {GearType::weapon, GearType::armor}) {
        for (int id = 1; id <= 14; ++id) gear.OnEarn(type, id, 900 / (id * id) + 3 * id);
        gear.EnhanceAll(type);
    }
    for (const int id : {1, 2, 4, 5, 7}) PlayerService::Of<ItemLinkingService>().EnhanceLinkingByTab(ItemLinkingType::gear_weapon, id);
    for (const int id : {5, 6}) gear.OnEarn(GearType::weapon, id, 90);
    gear.EnhanceAll(GearType::weapon);  // raises weapons 5 and 6, so that two sets of weapons can be raised, too
    for (const GearType type : {GearType::weapon, GearType::armor}) {
        for (int id = 3; id <= 15; id += 3) gear.OnEarn(type, id, 2 + id);
        gear.Equip(type, type == GearType::weapon ? 13 : 14);
    }
});

const ViewArguments weapon("modal_weapon_detail", [] { return Args{13}; });
const ViewArguments armor("modal_armor_detail", [] { return Args{18}; });  // armour that the player does not own yet
const ViewArguments fused("modal_fuse_enhance", [] {
    return Args{std::vector{ResourceItem(ResourceType::gear_weapon, 5, 12), ResourceItem(ResourceType::gear_weapon, 6, 2)}, true,
        std::vector{EnhanceMessage{ResourceItem(ResourceType::gear_weapon, 4, 1), 98, 100},
            EnhanceMessage{ResourceItem(ResourceType::gear_weapon, 5, 1), 7, 12}}};
});

}  // namespace
