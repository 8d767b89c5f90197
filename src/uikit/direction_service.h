#pragma once
#include "engine/describe.h"

// Places to which a goal sends the player.
ENUM(DirectionType, none, summon, dungeon, alchemy, tower, skill, pet, battle_pass, shop_special, shop_bundle, first_purchase, enhance_stat,
    mine_market, mine, guardian_shop, first_ad_bonus, daily_quest, flame_born_pass)

// Opens the place that a goal names. If its feature is still locked, a message says what opens it.
class DirectionService {
public:
    void GotoFeature(DirectionType directionType, int targetId);
};
