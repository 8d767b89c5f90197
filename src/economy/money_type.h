#pragma once
#include "economy/big_number.h"

// What the player can hold any amount of: currencies, keys and shards. MoneyService keeps them all but zodiac_exp, which the zodiac keeps itself.
ENUM(MoneyType, none = -1, gold, gem, relic, exp_shard, dungeon_gold_key = 5, dungeon_gem_key, dungeon_relic_key, dungeon_trait_key,
    trait_key, ore, mini_game_torch, mini_game_light_sphere, mini_game_magic_wand, ring_dust, dungeon_ring_key, candy,
    event_angry_giant_key, elder_stone, crystal, soul, zodiac_exp, zodiac_ticket, basic_contract_scroll, premium_contract_scroll,
    guardian_shard, adventurer_shard, scout_shard, ring_key, trait_orb)

// The data of the messages money_earn and money_use. That of money_change is only the MoneyType.
struct MoneyMessage {
    MoneyType type = MoneyType::none;
    BigNumber value;
};
