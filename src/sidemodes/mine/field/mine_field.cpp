// Functions for the play field of the mine, on which the player digs. The game has no such field yet.
#include "sidemodes/mine/field/mine_field.h"

#include <algorithm>

#include "heroes/hero_service.h"
#include "sidemodes/mine/miner_service.h"

int MineHeroBuffConfigData::GetLevel(int buffId) const {
    const auto buff = std::ranges::find(heroBuffConfig, buffId, &HeroBuffConfigData::itemNonConsumableId);
    return buff == heroBuffConfig.end() ? 0 : buff->level;
}

const MinerItemRandom& ChestLevelConfig::GetChestItemRandom() const { return engine::Game::Current().GetRandom().Pick(chestItemRandoms); }
int MinePriceCsv::GetCost() const {
    return static_cast<int>(engine::Game::Current().GetRandom().Range(cost * (1 - deviation), cost * (1 + deviation)));
}

PlayerMinerArea MinerService::GetCurrentArea() {
    const PlayerMinerArea& reached = GetRecord().CurrentArea;
    return reached.Id > 0 ? reached : PlayerMinerArea{.Id = 1};
}

// Puts the player into this area, as if he had passed so many of its levels.
void MinerService::CheatUnlockArea(int areaId, int level) {
    GetRecord().CurrentArea = {areaId, level};
    SavePlayerCollection();
}

int MinerService::GetHeroEquippedId() {
    return GetRecord().HeroSelected > 0 ? GetRecord().HeroSelected : PlayerService::Of<HeroService>().GetHeroUsing();
}

void MinerService::SetHeroSelected(int heroId) {
    GetRecord().HeroSelected = heroId;
    SavePlayerCollection();
    Pub(this, MessageId::on_mine_hero_change, heroId);
}

// Returns the number of rerolls of the merchant's offers. Sets it back to 0 first unless a game is resumed.
int MinerService::GetTimeReRoll(bool resumeGame) {
    if (!resumeGame && std::exchange(GetRecord().NumberReRoll, 0) != 0) SavePlayerCollection();
    return GetRecord().NumberReRoll;
}
