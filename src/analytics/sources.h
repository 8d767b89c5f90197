#pragma once
// Where money and things come from, and what they are spent on.
#include "engine/describe.h"

ENUM(EarnSource, cheat = -1, gift_code, campaign, tower, dungeon, gem_dungeon, gold_dungeon, relic_dungeon, trait_dungeon, flying_ads,
    main_quest, daily_quest, daily_quest_ad, diary_quest, diary_bonus, roulette, gacha, idle_reward, angry_giant_event,
    angry_giant_event_shop, battle_pass, shop, tower_regen, ring_dismantle, campaign_idle, seven_day_login, movable_ad, mail, support,
    first_purchase, membership_daily_bonus, market_hero, idle_reward_mine, market_item, event_halloween_login, gacha_item = 37, gacha_skill,
    gacha_pet, event_thanksgiving, world_level_up, land_quest, idle_land, gacha_star, event_new_year, event_lunar_new_year, first_ad_bonus,
    event_summon, event_letter, leader_board, segment, preview_hero, tavern_contract, tavern_recruit_hero, tavern_market_item,
    flame_born_pass)

ENUM(SpendSource, none = -2, cheat, tower = 1, gacha_item, gacha_skill, gacha_pet, angry_giant_event_get_key = 6, angry_giant_battle,
    angry_giant_shop_refresh, angry_giant_shop, hero_enhance, dungeon_win, ring_dungeon_enter, ring_enhance, relic_unlock, relic_enhance,
    trait_change, research_enhance, research_reduce_time, enhance_stat, buy_hero, reset_mastery, rename, hero_ascension, reset_ascension,
    market_hero, market_item, artifact_buy = 30, artifact_enhance, land_level_up, gacha_star)
