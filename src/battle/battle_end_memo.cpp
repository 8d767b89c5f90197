#include "battle/battle_end_memo.h"

std::string BattleEndMemo::GetHeroUsed() const {
    engine::Value::List heroes;
    for (const int hero : heroUsed) heroes.emplace_back(hero);
    return engine::WriteJson(std::move(heroes));
}
