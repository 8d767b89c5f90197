#pragma once
#include <string>
#include <vector>

#include "economy/big_number.h"
#include "economy/money_type.h"

// The kinds of things that can be given or asked for. 27 has two names; a grant of it is a random pet.
ENUM(ResourceType, money, pet, gear_weapon, gear_armor, ring, skill, mini_game_chest, gacha_chest, item_random, hero, remove_ads,
    auto_booster, all_dungeon_key, mine_item_consumable, mine_item_non_consumable, select_hero_in_shop, mine_cash, thanksgiving_letter,
    thanksgiving_ticket, land, zodiac_star_random, zodiac_star, customize_reward, event_letter_letter, event_letter_ticket, battle_pass_exp,
    flame_born_pass_exp, world_pack_increase_idle_reward, pet_random = 27, world_pack_larger_storage, zodiac_pack_daily_observation,
    mine_pack_refresh, mine_pack_increase_crystal, mine_pack_increase_hero_recruiting, mine_pack_increase_time_claim,
    ultimate_guardian_pack_item_1, ultimate_guardian_pack_item_2, ultimate_guardian_pack_item_3, membership_daily_reward,
    membership_quick_explore, membership_sweep_dungeon, membership_ring_dungeon_bonus, tavern_exp)

// How the player got a reward. It decides whether the reward is reported as earned, as bought or not at all.
ENUM(ResourceFromType, cheat = -1, normal, iap, ads)

// One line of a reward or a price: 500 gold, a hero, three pets of one kind.
struct ResourceItem {
    ::ResourceType ResourceType = ::ResourceType::money;
    int32_t ResourceId = 0;       // which money, pet, hero ...; a rarity for the random kinds
    BigNumber ResourceBigNumber;  // how much or how many
    int32_t ResourceData = 0;     // a further number from the reward's table row; it is saved, but nothing uses it

    ResourceItem() = default;
    ResourceItem(::ResourceType type, int32_t id, const BigNumber& amount, int32_t data = 0)
        : ResourceType(type), ResourceId(id), ResourceBigNumber(amount), ResourceData(data) {}
    ResourceItem(::ResourceType type, int32_t id, int32_t amount, int32_t data = 0)
        : ResourceItem(type, id, BigNumber(UnitType::normal, amount), data) {}
    ResourceItem(MoneyType money, const BigNumber& amount) : ResourceItem(::ResourceType::money, static_cast<int32_t>(money), amount) {}

    ResourceItem Clone() const { return *this; }
    std::string GetKeyCheckSame() const;  // the same text for all items of one type and id: "pet_3"
    // The same thing, whatever the amount.
    friend bool operator==(const ResourceItem& a, const ResourceItem& b) {
        return a.ResourceType == b.ResourceType && a.ResourceId == b.ResourceId;
    }

    DESCRIBE(ResourceItem, (ResourceType, Key("resource_type")), (ResourceId, Key("resource_id")),
        (ResourceBigNumber, Key("resource_value")), (ResourceData, Key("resource_data")))
};

// A ResourceItem as tables write it.
struct ResourceItemCsv {
    ResourceType resourceType = ResourceType::money;
    int32_t resourceId = 0;
    int32_t resourceData = 0;  // a further number that nothing uses
    std::vector<Unit> resourceValue;

    ResourceItem ToResourceItem() const { return {resourceType, resourceId, BigNumber(resourceValue), resourceData}; }
    DESCRIBE(ResourceItemCsv, resourceType, resourceId, resourceData, (resourceValue, Columns("resource_{0}")))
};

// A ResourceItem in tables whose amounts are plain numbers.
struct ResourceItemCsv2 {
    ResourceType resourceType = ResourceType::money;
    int32_t resourceId = 0;
    int32_t resourceValue = 0;

    ResourceItem ToResourceItem() const;  // select_hero_in_shop becomes the hero that the player has chosen in the shop
    bool IsHero(int heroId) const { return resourceType == ResourceType::hero && resourceId == heroId; }
    DESCRIBE(ResourceItemCsv2, resourceType, resourceId, resourceValue)
};

// A ResourceItem in the tables of quests, of the seven-day login and of the roulette.
struct RewardDataConfig {
    ResourceType resourceType = ResourceType::money;
    int32_t resourceId = 0;
    int32_t rewardQuantity = 0;

    ResourceItem ToResourceItem() const { return {resourceType, resourceId, rewardQuantity}; }
    DESCRIBE(RewardDataConfig, resourceType, resourceId, rewardQuantity)
};

// Turns the rows of a table, of any of the types above, into the rewards that they stand for.
template <class Row>
std::vector<ResourceItem> ToResourceItems(const std::vector<Row>& rows) {
    std::vector<ResourceItem> items;
    items.reserve(rows.size());
    for (const Row& row : rows) items.push_back(row.ToResourceItem());
    return items;
}
