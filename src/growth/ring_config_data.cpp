#include "growth/ring_config_data.h"

#include "engine/game.h"

EffectData RingEquippedConfigCsv::GetEquippedEffect(int totalLevel) const {
    const float value = baseValue + enhanceValue * static_cast<float>(std::max(0, totalLevel - 1));
    return {EffectType::stat_change, value, CalculationType::multiply_add, EffectTarget::hero, EffectConstant::DURATION_ENDLESS, 0,
        static_cast<int>(statType)};
}

EffectData RingSkillEffectCsv::GetRingSkillEffect(int ringLevel) const {
    return {effectType, skillBaseValue + skillEnhanceValue * static_cast<float>(ringLevel - 1), effectCalculation, EffectTarget::self,
        EffectConstant::DURATION_ENDLESS, 0, effectTargetId};
}

std::vector<EffectData> RingConfigData::GetEquippedStats(int totalLevel) const {
    std::vector<EffectData> stats;
    for (const RingEquippedConfigCsv& row : equipped) stats.push_back(row.GetEquippedEffect(totalLevel));
    return stats;
}

float RingConfigData::GetEquippedStat(StatType statType, int totalLevel) const {
    for (const RingEquippedConfigCsv& row : equipped)
        if (row.statType == statType) return row.GetEquippedEffect(totalLevel).effectValue;
    return 0;
}

const RingSkillRarityConfigCsv* RingConfigData::SkillsOf(RarityEnum rarity) const {
    const RingSkillRarityConfigCsv* rarest = nullptr;
    for (const RingSkillRarityConfigCsv& row : skills) {
        if (row.rarity == rarity) return &row;
        if (!rarest || row.rarity > rarest->rarity) rarest = &row;
    }
    return rarest;
}

int RingConfigData::GetRingSkillId(RarityEnum rarity) const {
    const RingSkillRarityConfigCsv* row = SkillsOf(rarity);
    if (!row || row->ringSkillEffects.empty()) return 0;
    return row
        ->ringSkillEffects[static_cast<size_t>(
            engine::Game::Current().GetRandom().Range(0, static_cast<int>(row->ringSkillEffects.size())))]
        .ringSkillId;
}

bool RingConfigData::TryGetRingSkillEffectData(RarityEnum rarity, int ringSkillId, int level, EffectData& effect) const {
    effect = {};
    if (const RingSkillRarityConfigCsv* row = SkillsOf(rarity))
        for (const RingSkillEffectCsv& skill : row->ringSkillEffects)
            if (skill.ringSkillId == ringSkillId) {
                effect = skill.GetRingSkillEffect(level);
                return true;
            }
    return false;
}

BigNumber RingConfigData::GetAmountAtStar(int ringStar, int32_t RingCostDetailCsv::*amount, float numberUp) const {
    for (const RingCostDetailCsv& row : costs)
        if (row.ringStar == ringStar) return BigNumber(UnitType::normal, row.*amount);
    if (costs.empty()) return {};
    return BigNumber(UnitType::normal, costs.back().*amount) +
           BigNumber(UnitType::normal, numberUp * static_cast<float>(ringStar - costs.back().ringStar));
}

BigNumber RingConfigData::GetRingEnhanceCost(int ringStar) const {
    return GetAmountAtStar(ringStar, &RingCostDetailCsv::enhanceCost, numberUpEnhanceCost);
}
BigNumber RingConfigData::GetRingDismantleReturn(int ringStar) const {
    return GetAmountAtStar(ringStar, &RingCostDetailCsv::dismantleReward, numberUpDismantleReward);
}
