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

// A modal, by its number. All are defined in foundation/modals.cpp. A file that opens some declares only those:
//   extern const ModalType modal_ring, modal_booster;
enum class ModalType : int32_t;
const engine::EnumInfo& EnumInfoOf(ModalType);
