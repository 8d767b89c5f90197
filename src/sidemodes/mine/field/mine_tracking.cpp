#include "sidemodes/mine/field/mine_tracking.h"

#include <fmt/format.h>

MineTrackingAreaEnd::MineTrackingAreaEnd() {
    using M = MineParamTracking;
    for (const char* key : {M::MAX_CASH, M::DYNAMITE, M::SPACE_STONE, M::MIRACLE_DUST, M::MYSTIC_ORB, M::RAT, M::BOMB_BARREL,
             M::RAT_WITH_DIAMOND_S, M::MONSTER, M::EXPLOSIVE_RAT, M::MAGIC_BLOCK, M::ICE_SHELL, M::SLIME, M::POISON})
        _battleInfo[key] = 0;
}

std::string MineTrackingAreaEnd::GetBattleInfo() const {
    std::string text;
    for (const auto& [key, value] : _battleInfo) text += fmt::format("{}\"{}\":{}", text.empty() ? "" : ",", key, value);
    return "{" + text + "}";
}

// Reports the end of a play. The mine has no waves: max_wave stays empty.
void MineTrackingAreaEnd::LogEnd(BattleEndResultEnum result) const {
    Analytics::Log("battle_end",
        {{"battle_type", "MINE"}, {"stage_id", stageId}, {"win", static_cast<int>(result)}, {"play_time", static_cast<int64_t>(playTime)},
            {"hero_used", GetHeroUsed()}, {"max_wave", ""}, {"battle_info", GetBattleInfo()}});
}
