#include "battle/battle_end_memo.h"

std::string BattleEndMemo::GetHeroUsed() const {
    engine::Value::List heroes;
    for (const int hero : heroUsed) heroes.emplace_back(hero);
    return engine::WriteJson(std::move(heroes));
}

void BattleEndMemo::Log(std::string_view battleType, BattleEndResultEnum battleResult, const Analytics::Parameters& more) const {
    Analytics::Parameters all{{"battle_type", battleType}, {"stage_id", stageId}, {"win", static_cast<int>(battleResult)},
        {"play_time", static_cast<int64_t>(playTime)}, {"hero_used", GetHeroUsed()}, {"max_wave", maxWave}};
    all.insert(all.end(), more.begin(), more.end());
    Analytics::Log("battle_end", all);
}
