#include "dungeons/dungeon_ring_config_data.h"

#include <cmath>

#include "engine/game.h"

namespace Gameplay::Dungeon {

static engine::Random& GetRandom() { return engine::Game::Current().GetRandom(); }

// Draws one of the rows by chance, with its rate as the weight.
template <class Row>
static const Row& PickByRate(const std::vector<const Row*>& rows) {
    float total = 0, reached = 0;
    for (const Row* row : rows) total += row->rate;
    const float drawn = GetRandom().Range(0.0f, total);
    for (const Row* row : rows)
        if (drawn <= (reached += row->rate)) return *row;
    return *rows.front();
}

template <class Rows, class Member, class Key>
static auto& FindOrFirst(const Rows& rows, Member key, Key wanted) {
    static const typename Rows::value_type none;
    for (const auto& row : rows)
        if (row.*key == wanted) return row;
    return rows.empty() ? none : rows.front();
}

EffectDataSave RingOptionConfigCsv::GetEffectDataSave(int dungeonLevel, float proportionValue) const {
    const float value = (limitBaseValue + limitLevelUp * static_cast<float>(dungeonLevel - 1)) * proportionValue;
    return {effectType, effectTarget, effectCalculation, effectTargetId, value, EffectConstant::DURATION_ENDLESS, 0};
}

const DungeonRingModeDetailCsv& DungeonRingModeConfigCsv::GetMode(int id) const {
    return FindOrFirst(modeDetails, &DungeonRingModeDetailCsv::id, id);
}

void DungeonRingSpawnDataCsv::GetSpawnStat(int level, BigNumber& healthStat, BigNumber& attackStat) const {
    const DungeonRingSpawnDataLevelCsv* last = nullptr;
    for (const DungeonRingSpawnDataLevelCsv& row : spawnData) {
        if (!last || row.level > last->level) last = &row;
        if (row.level != level) continue;
        last = &row;
        break;
    }
    if (!last) return;
    const int past = level - last->level;
    healthStat = BigNumber(last->healthStat) * std::pow(static_cast<double>(numberUpHealth), past);
    attackStat = BigNumber(last->attackStat) * std::pow(static_cast<double>(numberUpAttack), past);
}

const RingDungeonRarityConfigCsv& DungeonRingConfigData::RarityOf(RingEffectRarity rarity) const {
    return FindOrFirst(ringRarityConfig, &RingDungeonRarityConfigCsv::ringEffectRarity, rarity);
}

RingDungeonCardData DungeonRingConfigData::GetRandomRingDungeonCard(int dungeonLevel, bool canHaveRarity) const {
    std::vector<const RingDungeonRarityConfigCsv*> rarities;
    for (const auto& row : ringRarityConfig) rarities.push_back(&row);
    std::vector<const RingOptionConfigCsv*> options;
    for (const auto& row : ringOptionConfig)
        if (canHaveRarity || row.effectType != EffectType::ring_rarity_up) options.push_back(&row);
    if (rarities.empty() || options.empty()) throw std::runtime_error("the ring dungeon has no cards");
    const auto& rarity = PickByRate(rarities);
    const auto& option = PickByRate(options);
    int room = -1;
    for (const auto& mode : modeConfig)
        if (mode.difficultyMode == rarity.difficultMode && !mode.modeDetails.empty()) room = GetRandom().Pick(mode.modeDetails).id;
    return {option.cardType, rarity.ringEffectRarity, option.GetEffectDataSave(dungeonLevel, rarity.proportionValue), room};
}

const DungeonRingModeDetailCsv& DungeonRingConfigData::GetDungeonRingModeDetail(RingEffectRarity rarity, int modeId) const {
    return FindOrFirst(modeConfig, &DungeonRingModeConfigCsv::difficultyMode, GetRingDifficultMode(rarity)).GetMode(modeId);
}

std::vector<RingDungeonSpawnMessage> DungeonRingConfigData::GetEnemySpawnData(RingEffectRarity rarity, int modeId, int level) const {
    const DungeonRingModeDetailCsv& room = GetDungeonRingModeDetail(rarity, modeId);
    const float proportion = RarityOf(rarity).proportionValue;
    BigNumber health, attack;
    FindOrFirst(spawnDataMap, &DungeonRingSpawnDataCsv::spawnId, room.spawnId).GetSpawnStat(level, health, attack);
    std::vector<RingDungeonSpawnMessage> foes;
    for (int i = 0; i < room.spawnId && !room.enemyTypes.empty(); ++i)
        foes.push_back({GetRandom().Pick(room.enemyTypes), attack * proportion, health * proportion});
    return foes;
}

int DungeonRingConfigData::GetHeroPoint(HeroPointType heroPointType) const {
    return FindOrFirst(heroPointConfig, &DungeonRingHeroPointConfigCsv::heroPointType, heroPointType).point;
}

RingBonusValue DungeonRingConfigData::GetDungeonRingPointBonusConfig(int point) const {
    RingBonusValue bonus;
    for (const auto& row : pointBonusConfig)
        if (point >= row.point) (row.ringBonusType == RingBonusType::level ? bonus.level : bonus.rarity) += row.bonusValue;
    return bonus;
}

}  // namespace Gameplay::Dungeon
