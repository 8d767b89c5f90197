#pragma once
// Every saved collection, in the order in which all of them are loaded, saved, chosen and deleted.
#include <string_view>

#include "playerdata/schedule/event_time.h"

inline constexpr std::string_view kPlayerCollections[] = {"player_auth", "player_heroes", "player_stats", "player_pets", "player_gears",
    "player_skills", "player_campaign", "player_dungeons", "player_moneys", "player_minigame", "player_mastery", "player_relics",
    "player_traits", "player_quests", "player_gacha", "player_item_linking", "player_research", "player_idle_reward", "player_rings",
    "player_diary", "player_booster", "player_roulette", "player_setting", "player_tutorials", "player_battle_pass", "player_ads",
    "player_shop", "player_tracking", "player_seven_day_login", "player_rate_us", "player_mail", "player_membership", "player_miner",
    "player_artifact", "player_world_land", "player_zodiac", "player_segment", "player_flame_born_pass"};

// The collection in which a kind of live event is saved.
struct EventCollection {
    EventType eventType;
    std::string_view name;
};
inline constexpr EventCollection kEventCollections[] = {
    {EventType::event_angry_giant, "player_event_angry_giant"},
    {EventType::event_halloween_login, "player_event_halloween"},
    {EventType::event_new_year, "player_event_new_year"},
    {EventType::event_lunar_new_year, "player_event_lunar_new_year"},
    {EventType::event_login, "player_event_login"},
    {EventType::event_summon, "player_event_summon"},
    {EventType::event_letter, "player_event_letter"},
};
