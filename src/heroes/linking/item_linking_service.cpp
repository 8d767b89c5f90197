#include "heroes/linking/item_linking_service.h"

#include <algorithm>

#include "foundation/singleton.h"
#include "uikit/unlock_feature_service.h"

ItemLinkingService::ItemLinkingService() : PlayerServiceOf("player_item_linking") {}

using ItemsByType = std::map<ItemLinkingType, ItemLinkingService::ItemsGetter>;

PlayerItemLinkingCollection::Links& PlayerItemLinkingCollection::GetDictItemLinkingCollectionsByType(ItemLinkingType type) {
    return type == ItemLinkingType::gear_weapon ? GearWeaponLinkingOwned
           : type == ItemLinkingType::pet       ? PetLinkingOwned
                                                : SkillLinkingOwned;
}

void ItemLinkingService::RegisterItems(ItemLinkingType type, ItemsGetter items) { Singleton::Of<ItemsByType>()[type] = std::move(items); }

NotificationType ItemLinkingService::RedDotOf(ItemLinkingType type) {
    constexpr NotificationType dots[] = {
        NotificationType::item_linking_weapon, NotificationType::item_linking_pet, NotificationType::item_linking_skill};
    return dots[static_cast<size_t>(type)];
}

void ItemLinkingService::Initialize() {
    _config = &ItemLinking::ItemLinkingConfigData::Load();
    UpdatePlayerCollection();
}

void ItemLinkingService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    for (const ItemLinkingType type : ITEM_LINKING_TYPES)
        RekeyById(GetRecord().GetDictItemLinkingCollectionsByType(type), &PlayerItemLinking::Id);
    ReloadEffects();
}

void ItemLinkingService::ReloadEffects() {
    _effects.clear();
    for (const ItemLinkingType type : ITEM_LINKING_TYPES)
        for (const auto& [id, link] : GetRecord().GetDictItemLinkingCollectionsByType(type))
            if (const auto* set = GetSets(type).Find(id); set && link.Level > 0) _effects.push_back(set->GetEffectStatData(link.Level));
}

int ItemLinkingService::GetLinkingLevel(ItemLinkingType type, int linkingId) {
    const PlayerItemLinking* link = GetRecord().GetDictItemLinkingCollectionsByType(type).Find(linkingId);
    return link ? link->Level : 0;
}

int ItemLinkingService::GetLinkingItemLevel(ItemLinkingType type, int itemId) const {
    const ItemsByType& all = Singleton::Of<ItemsByType>();
    const auto items = all.find(type);
    return items != all.end() && items->second().IsOwned(itemId) ? items->second().GetLevel(itemId) : 0;
}

int ItemLinkingService::GetReachableLevel(ItemLinkingType type, int linkingId) const {
    const auto* set = GetSets(type).Find(linkingId);
    if (!set || set->itemId.empty()) return 0;
    int lowest = MAX_LEVEL_ITEM_LINKING;
    for (const int id : set->itemId) lowest = std::min(lowest, GetLinkingItemLevel(type, id));
    return lowest;
}

bool ItemLinkingService::CanEnhanceAll(ItemLinkingType type) {
    if (!Singleton::Of<UnlockFeatureService>().IsUnlocked(FeatureType::item_linking)) return false;
    for (const auto& [id, set] : GetSets(type))
        if (CanEnhance(type, id)) return true;
    return false;
}

bool ItemLinkingService::EnhanceLinkingByTab(ItemLinkingType type, int linkingId) {
    if (!CanEnhance(type, linkingId)) return false;
    GetRecord().GetDictItemLinkingCollectionsByType(type)[linkingId] = {linkingId, type, GetReachableLevel(type, linkingId)};
    ReloadEffects();
    SavePlayerCollection();
    Pub(this, MessageId::linking_enhance);
    Singleton::Of<NotificationService>().PushNotification(RedDotOf(type));
    return true;
}
