#pragma once
// What the game keeps of the player, as lines that can be compared: "player_rings/ring_owned/1767/level" is 4.
#include <map>
#include <regex>
#include <string>

#include "playerdata/player_collections.h"
#include "playerdata/player_save_load_service.h"

// Adds all that `value` contains to `out`, each under its path, which begins with `place`.
inline void Flatten(const engine::Value& value, const std::string& place, std::map<std::string, std::string>& out) {
    static const std::regex clocks(
        "/(save_count|saves|device:.*|player_online_time|online_time|remain_time_use|surprise_gift_remain_time|idle_soul/.*)$");
    if (std::regex_search(place, clocks)) return;
    if (value.IsTime()) return void(out[place] = std::to_string(value.AsTime().UnixSeconds() / 3600));
    for (const auto& [name, one] : value.AsMap()) Flatten(one, place + "/" + name, out);
    for (size_t i = 0; i < value.AsList().size(); ++i) Flatten(value.AsList()[i], place + "/" + std::to_string(i), out);
    if (!value.IsMap() && !value.IsList()) out[place] = engine::WriteJson(value);
}

// Reads what the game keeps of the player, so that two runs can be compared: times count by the hour, and counters that run with the
// clock are left out.
inline std::map<std::string, std::string> ReadRecords() {
    std::map<std::string, std::string> records;
    const auto read = [&](std::string_view name) {
        engine::Value record;
        engine::ParseJson(PlayerSaveLoadService::Slot(name).Dump(), record);
        Flatten(record, std::string(name), records);
    };
    for (const std::string_view name : kPlayerCollections) read(name);
    for (const EventCollection& event : kEventCollections) read(event.name);
    return records;
}
