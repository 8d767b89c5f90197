#pragma once
#include "economy/effect_service.h"
#include "heroes/collectible/collectible_ladder.h"
#include "heroes/linking/item_linking_config_data.h"
#include "playerdata/player_service.h"
#include "uikit/notification_service.h"

// The level that the player has reached with one set of weapons, pets or skills.
struct PlayerItemLinking {
    int32_t Id = 0;
    ItemLinkingType Type = ItemLinkingType::gear_weapon;
    int32_t Level = 0;
    DESCRIBE(PlayerItemLinking, (Id, Key("linking_id")), (Type, Key("linking_type")), (Level, Key("linking_LEVEL")))
};

// The level of each set. A set that was never raised has no entry.
struct PlayerItemLinkingCollection : BasePlayerComponent {
    using Links = engine::Dictionary<int32_t, PlayerItemLinking>;
    Links GearWeaponLinkingOwned, PetLinkingOwned, SkillLinkingOwned;  // the sets that the player has raised, by the set's id
    Links& GetDictItemLinkingCollectionsByType(ItemLinkingType type);
    DESCRIBE(PlayerItemLinkingCollection, (GearWeaponLinkingOwned, Key("linking_gear")), (PetLinkingOwned, Key("linking_pet")),
        (SkillLinkingOwned, Key("linking_skill")))
};

// Collections: sets of weapons, pets or skills that belong together. Once all things of a set have a higher level than the set, the set can
// be raised to the lowest of their levels. It gives its bonus once for each of its levels. The service that owns a kind of things registers
// them:
//
//   ItemLinkingService::RegisterItems(ItemLinkingType::pet, []() -> const CollectibleLadder& { return PlayerService::Of<PetService>().Ladder(); });
class ItemLinkingService final : public PlayerServiceOf<PlayerItemLinkingCollection> {
public:
    static constexpr int MAX_LEVEL_ITEM_LINKING = 100;
    // Returns the things of one kind that sets consist of, such as all weapons, with the player's levels.
    using ItemsGetter = std::function<const CollectibleLadder&()>;
    static void RegisterItems(ItemLinkingType type, ItemsGetter items);
    static NotificationType RedDotOf(ItemLinkingType type);

    ItemLinkingService();
    void Initialize() override;
    void UpdatePlayerCollection() override;

    const ItemLinking::ItemLinkingConfigData::Rows& GetSets(ItemLinkingType type) const {
        return _config->GetDictItemLinkingConfigCsv(type);
    }
    int GetLinkingLevel(ItemLinkingType type, int linkingId);  // 0: never raised
    int GetLinkingNextLevel(ItemLinkingType type, int linkingId) {
        return std::min(GetLinkingLevel(type, linkingId) + 1, MAX_LEVEL_ITEM_LINKING);
    }
    bool CheckOwnedItem(ItemLinkingType type, int itemId) const { return GetLinkingItemLevel(type, itemId) > 0; }
    int GetLinkingItemLevel(ItemLinkingType type, int itemId) const;  // 0: not owned
    bool CanEnhance(ItemLinkingType type, int linkingId) { return GetReachableLevel(type, linkingId) > GetLinkingLevel(type, linkingId); }
    bool CanEnhanceAll(ItemLinkingType type);  // whether any set of the kind can be raised now
    const EffectList& GetAllActiveEffect() const { return _effects; }

    // Raises the set to the lowest level among its things. Returns false when the set has that level already.
    bool EnhanceLinkingByTab(ItemLinkingType type, int linkingId);

private:
    int GetReachableLevel(ItemLinkingType type, int linkingId) const;  // the lowest level among the things of the set
    void ReloadEffects();

    const ItemLinking::ItemLinkingConfigData* _config = nullptr;
    EffectList _effects;
};
