#pragma once
// Types, records and table rows for a play field of the mine. The game has no such field yet.
#include <string>
#include <vector>

#include "engine/describe_types.h"

ENUM(ItemConsumableType, dynamite = 10, space_stone, miracle_dust, mystic_orb)
ENUM(ItemNonConsumableType, hook = 1, clock, power_bottle, scope, grinder, mold, polisher, medal, key)
ENUM(MinerType, miner_object, miner_obstacle, miner_item_non_comsumable, miner_item_consumable)
ENUM(MinerObjectType, none, stone, gold, diamond, chest)
ENUM(ObstacleType, rat, bomb, monster, rat_with_stone, rat_with_gold, rat_with_diamond, explosive_rat, magic_block, ice_shell, slime,
    slime_child, poison)

struct MinerDataConstant {
    static constexpr int MAX_ITEM_NON_CONSUMABLE_LEVEL = 4, MAX_LEVEL_IN_AREA = 10, MAX_AREA = 5;
};
struct MineGameplayConstant {
    static constexpr float UNIT = 0.3125f, HOOK_WEIGHT = 0.5f;  // UNIT: a step of the field's grid, in world units
};
// Patterns for the names of assets: {0} stands for a thing or an obstacle in the mine.
struct MinerPath {
    static constexpr const char* MINER_OBJECT_PATH = "miner_object_{0}";
    static constexpr const char* MINER_OBSTACLE_PATH = "miner_{0}";
};

// How far the player has come in one area of the mine.
struct PlayerMinerArea {
    int32_t Id = 0, MaxLevel = 0;  // MaxLevel: how many levels of the area the player has passed
    DESCRIBE(PlayerMinerArea, (Id, Key("area_id")), (MaxLevel, Key("area_level")))
};

// The area of the mine that the player is in, and the level that he has reached there.
struct PlayerMineAreaProcess {
    int32_t AreaId = 0, CurrentLevel = 0;
    DESCRIBE(PlayerMineAreaProcess, (AreaId, Key("area_id")), (CurrentLevel, Key("area_level")))
};

// One of the merchant's offers.
struct PlayerMineMerchantItem {
    int32_t SlotId = 0, Id = 0;
    ::MinerType MinerType = ::MinerType::miner_object;
    int32_t Quantity = 0, Cost = 0;
    bool IsBuy = true;  // whether the player has bought this item; true if the save lacks the field
    DESCRIBE(PlayerMineMerchantItem, (SlotId, Key("item_slot")), (Id, Key("id")), (MinerType, Key("mine_type")),
        (Quantity, Key("quantity")), (Cost, Key("cost")), (IsBuy, Key("is_buy")))
};

// ---------------------------------------------------------------- table rows

// The idle reward of the mine's areas: it grows with each area that the player has reached.
struct MineIdleRewardConfigData {
    int32_t baseQuantity = 0, bonusPerArea = 0;  // for the first area, and what each further one adds
    int GetIdleReward(int currentArea) const { return baseQuantity + bonusPerArea * (currentArea - 1); }
    DESCRIBE(MineIdleRewardConfigData, baseQuantity, bonusPerArea)
};

// A tool that a hero brings along, and its level.
struct HeroBuffConfigData {
    int32_t itemNonConsumableId = 0, level = 0;
    DESCRIBE(HeroBuffConfigData, itemNonConsumableId, level)
};
// The tools that one hero brings along into the mine.
struct MineHeroBuffConfigData {
    int32_t heroId = 0;
    std::vector<HeroBuffConfigData> heroBuffConfig;
    int GetLevel(int buffId) const;  // the level of this tool; 0 if the hero does not bring it
    DESCRIBE(MineHeroBuffConfigData, heroId, heroBuffConfig)
};

// One of the things that a chest in the mine may hold.
struct MinerItemRandom {
    int32_t id = 0;
    MinerType minerType = MinerType::miner_object;
    int32_t quantity = 0;
    DESCRIBE(MinerItemRandom, id, minerType, quantity)
};
struct ChestLevelConfig {
    int32_t level = 0;
    std::vector<MinerItemRandom> chestItemRandoms;
    const MinerItemRandom& GetChestItemRandom() const;  // draws one of the things that the chest may hold
    DESCRIBE(ChestLevelConfig, level, chestItemRandoms)
};

// The merchant's price: a random one around `cost`. With a `deviation` of 0.2 it is up to 20 % higher or lower.
struct MinePriceCsv {
    float cost = 0, deviation = 0;
    int GetCost() const;
    DESCRIBE(MinePriceCsv, cost, deviation)
};
// A tool that is used up, such as dynamite, and the merchant's price for it.
struct ItemConsumableConfigData : MinePriceCsv {
    ItemConsumableType type = ItemConsumableType::dynamite;
    DESCRIBE(ItemConsumableConfigData, type)
};
// A tool that isn't used up, such as the hook, and the merchant's price for it.
struct ItemNonConsumableConfigData : MinePriceCsv {
    ItemNonConsumableType type = ItemNonConsumableType::hook;
    std::vector<float> statLevel;  // the tool's stat at each level
    DESCRIBE(ItemNonConsumableConfigData, type, statLevel)
};

// ---------------------------------------------------------------- messages between the play field and the views

struct MineSpawnMessage {  // argument of on_mine_spawn, which begins a level
    int level = 0;
    float timeRemain = 0;  // seconds that the player has for the level
    int targetScore = 0;
};
struct MineGamePlayMessage {  // where in the mine a developer wants to play; sent with on_play_miner_by_cheat
    int areaId = 0, level = 0;
};
