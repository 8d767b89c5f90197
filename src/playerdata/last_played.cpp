#include "playerdata/last_played.h"

#include "engine/files.h"

engine::DateTime DayAfterLastPlayed(const std::filesystem::path& saves) {
    engine::Value purse;  // the record of the player's money, which every session saves
    if (engine::SaveStore(saves).Read("player_moneys", purse) != engine::ReadStatus::Found) return {};
    return purse["last_save_time"].AsTime().Midnight() + engine::Duration::FromDays(1);
}
