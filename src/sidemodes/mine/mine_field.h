#pragma once
// The words and records of the mine's field, on which nobody digs yet.
#include "engine/describe_types.h"

ENUM(ItemConsumableType, dynamite = 10, space_stone, miracle_dust, mystic_orb)
ENUM(ItemNonConsumableType, hook = 1, clock, power_bottle, scope, grinder, mold, polisher, medal, key)
ENUM(MinerType, miner_object, miner_obstacle, miner_item_non_comsumable, miner_item_consumable)
ENUM(MinerObjectType, none, stone, gold, diamond, chest)
ENUM(ObstacleType, rat, bomb, monster, rat_with_stone, rat_with_gold, rat_with_diamond, explosive_rat, magic_block, ice_shell, slime, slime_child, poison)

struct MinerDataConstant {
    static constexpr int MAX_ITEM_NON_CONSUMABLE_LEVEL = 4, MAX_LEVEL_IN_AREA = 10, MAX_AREA = 5;
};

struct PlayerMinerArea {
    int32_t Id = 0, MaxLevel = 0;
    DESCRIBE(PlayerMinerArea, (Id, Key("area_id")), (MaxLevel, Key("area_level")))
};

struct PlayerMineAreaProcess {
    int32_t AreaId = 0, CurrentLevel = 0;
    DESCRIBE(PlayerMineAreaProcess, (AreaId, Key("area_id")), (CurrentLevel, Key("area_level")))
};

// What the merchant offers in one of his places.
struct PlayerMineMerchantItem {
    int32_t SlotId = 0, Id = 0;
    ::MinerType MinerType = ::MinerType::miner_object;
    int32_t Quantity = 0, Cost = 0;
    bool IsBuy = true;                                 // unless it says otherwise
    DESCRIBE(PlayerMineMerchantItem, (SlotId, Key("item_slot")), (Id, Key("id")), (MinerType, Key("mine_type")), (Quantity, Key("quantity")), (Cost, Key("cost")), (IsBuy, Key("is_buy")))
};
