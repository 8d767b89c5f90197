#include "playerdata/last_played.h"

#include "engine/files.h"

engine::DateTime DayAfterLastPlayed(const std::filesystem::path& saves) {
    engine::Value purse;  // changes whenever anybody plays
    if (engine::SaveStore(saves).Read("player_moneys", purse) != engine::ReadStatus::Found) return {};
    return purse["last_save_time"].AsTime().Midnight() + engine::Duration::FromDays(1);
}
