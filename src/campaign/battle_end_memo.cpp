#include "campaign/battle_end_memo.h"

std::string CampaignTrackingBattleEndMemo::GetBattleInfo() const {
    engine::Value info;
    info.Set("start_time", startTime.UnixSeconds());
    info.Set("start_wave", startWave);
    info.Set("boss_remaining_hp", static_cast<double>(bossRemainHp));
    return engine::WriteJson(info);
}
