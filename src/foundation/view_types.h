#pragma once
// Every view of the game. The member's name is the key of its template.
#include "engine/describe.h"

ENUM(ScreenType, screen_start_game, screen_main_menu, screen_dungeon_gem, screen_dungeon_gold, screen_dungeon_relic, screen_dungeon_trait,
    screen_splash_art, screen_dungeon_ring, screen_event_angry_giant, screen_story, screen_mine, screen_world_land)

ENUM(SheetType, sheet_hero = 1, sheet_skill, sheet_pet, sheet_dungeon, sheet_mini_game, sheet_shop, sheet_hero_infor, sheet_mastery,
    sheet_relic, sheet_trait, sheet_character, sheet_linking_gear_weapon, sheet_linking_skill, sheet_linking_pet, sheet_summon,
    sheet_shop_bundles, sheet_shop_limited, sheet_shop_special, sheet_expedition, sheet_my_info, sheet_setting)

ENUM(ActivityType, activity_start_game, activity_story, activity_toast_notification, activity_gold_drop, activity_data_conflict_select,
    activity_campaign_win = 7, activity_boss_fight, activity_hub_main_menu = 10, activity_gacha_show_rewards, activity_sleep_mode,
    activity_unlock_feature, activity_campaign_lose, activity_toast_short_reward, activity_campaign_defeated, activity_tutorial_dialog,
    activity_force_update, activity_seven_day_login, activity_movable_ads, activity_toast_power, activity_rate_us, activity_first_purchase,
    activity_honey_moon_suggest, activity_preview_item, activity_show_rewards = 30, activity_loading, activity_preview_hero,
    activity_mid_autumn_suggest, activity_touch_effect, activity_event_halloween_login, activity_halloween_suggest,
    activity_event_login = 45, activity_easter_suggest, activity_surprise_gift_suggest = 50, activity_segment_suggest,
    activity_segment_notification, activity_may_day_suggest, activity_children_day_suggest, activity_women_day_suggest,
    activity_christmas_suggest, activity_valentine_suggest, activity_black_friday_suggest, activity_first_ad_bonus,
    activity_idle_rewards_extra, activity_idle_rewards, activity_membership_daily_bonus, activity_reload_game, activity_expand_setting)

ENUM(ModalType, modal_cheat = 1, modal_gear_weapon = 3, modal_gear_armor, modal_dungeon_trait_level_select, modal_dungeon_level_select,
    modal_login = 8, modal_idle_rewards, modal_idle_rewards_extra, modal_ring, modal_dungeon_ring_level_select,
    modal_dungeon_ring_creating_detail, modal_booster, modal_event_angry_giant, modal_event_angry_giant_reward,
    modal_event_angry_end_season, modal_event_angry_giant_shop, modal_events = 20, modal_battle_pass, modal_battle_pass_purchase,
    modal_event_angry_giant_instruction, modal_on_unlock_feature, modal_mini_game_instruction_2, modal_membership,
    modal_membership_daily_bonus, modal_select_language, modal_gacha_ad_confirm, modal_ascension, modal_fuse_enhance, modal_swap_hero,
    modal_miner_market, modal_artifact_detail, modal_artifact_description_detail, modal_artifact_collection, modal_artifact_main,
    modal_event_summon = 39, modal_land_detail, modal_world_x2_boost, modal_land_hero_binding, modal_world_reward_receive,
    modal_world_level, modal_mine_instruction_2, modal_zodiac_main = 47, modal_zodiac_type, modal_zodiac_star, modal_zodiac_instruction,
    modal_not_enough_zodiac_ticket, modal_zodiac_show_rewards, modal_select_customize_reward = 55, modal_skill_detail = 96,
    modal_relic_detail = 98, modal_relic_description_detail, modal_pet_detail = 101, modal_dungeon_clear_reward, modal_pop_up_confirm,
    modal_pop_up_warning = 105, modal_trait_synergy, modal_trait_info, modal_relic_collection, modal_reic_new_unlocked, modal_weapon_detail,
    modal_armor_detail, modal_gacha_rate_info = 113, modal_linking, modal_daily_quest, modal_show_rewards, modal_alchemy, modal_diary,
    modal_roulette, modal_show_rewards_roulette, modal_confirm_watch_ad_idle_reward, modal_setting_2, modal_coupon, modal_account,
    modal_mini_game_clear_floor, modal_ring_confirm_dismental, modal_mini_game, modal_pop_up_confirm_watch_ad, modal_mini_game_instruction,
    modal_gacha_show_rewards, modal_mail = 132, modal_confim_view_movable_ads, modal_booster_vip, modal_mastery_instruction,
    modal_not_enough_exp_shard, modal_not_enough_torch, modal_mini_game_auto_rewards, modal_rename, modal_preview_hero_battle_pass,
    modal_mine_merchant, modal_alchemy_completed, modal_sweep_confirm, modal_preview_weapon, modal_preview_armor, modal_preview_skill,
    modal_preview_pet, modal_preview_rewards, modal_mine, modal_mine_select_hero, modal_mine_merchant_instruction, modal_mine_clear_area,
    modal_mine_lose_area, modal_mine_area_instruction, modal_mine_market_instruction, modal_mine_target, modal_mine_special_pack,
    modal_mine_confirm_buy_crystal, modal_mine_area_info, modal_not_enough_dungeon_key, modal_not_enough_ore, modal_mine_select_area = 164,
    modal_dungeon_ring_select_hero, modal_event_new_year = 200, modal_event_lunar_new_year, modal_event_letter_collect,
    modal_event_letter_gacha, modal_not_enough_candy, modal_segment_discount_pack, modal_leaderboard, modal_leaderboard_preview_rewards,
    modal_preview_hero, modal_tavern, modal_contract_detail, modal_contract_select_item, modal_contract_waring_use_scroll,
    modal_tavern_instruction, modal_tavern_not_enough_crystal, modal_tavern_not_enough_scroll, modal_pop_up_policy, modal_awaken,
    modal_awaken_completed, modal_flame_born_pass, modal_flame_born_pass_purchase, modal_preview_hero_flame_born_pass, modal_pass,
    modal_stat_detail, modal_mini_game_reward, modal_my_info, modal_not_enough_elder_stone)
