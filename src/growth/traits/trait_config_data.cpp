#include "growth/traits/trait_config_data.h"

#include <algorithm>
#include <cmath>

#include "engine/game.h"
#include "foundation/log_helper.h"

std::array<TraitRateItem, 8> TraitRarityRateCsv::GetRates() const {
    return {{{TraitRarity::F, f}, {TraitRarity::E, e}, {TraitRarity::D, d}, {TraitRarity::C, c}, {TraitRarity::B, b}, {TraitRarity::A, a},
        {TraitRarity::S, s}, {TraitRarity::SS, ss}}};
}

float TraitRarityRateCsv::GetTotalRate() const { return f + e + d + c + b + a + s + ss; }

TraitRarity TraitRarityRateCsv::GetRandomTraitRarity() const {
    const float weights[] = {f, e, d, c, b, a, s, ss};
    const int place = engine::Game::Current().GetRandom().PickByWeight(weights);
    if (place < 0) LogHelper::LogError("Can get any rate");
    return GetRates()[static_cast<size_t>(std::max(0, place))].rarity;
}

EffectData TraitBuffDetailCsv::GetEffectData(float effectValue) const {
    return {effectType, effectValue, effectCalculation, effectTarget, EffectConstant::DURATION_ENDLESS, 0, effectTargetId};
}

const TraitBuffDetailCsv* TraitBuffCsv::GetTraitBuffDetail(TraitRarity rarity) const {
    const auto row = std::ranges::find(buffDetails, rarity, &TraitBuffDetailCsv::traitRarity);
    if (row != buffDetails.end()) return &*row;
    LogHelper::LogErrorFormat("Can't get TraitBuffDetail by rarity: {0}", {engine::EnumName(rarity)});
    return buffDetails.empty() ? nullptr : &buffDetails.front();
}

std::vector<EffectData> TraitSynergyBuffRequireCsv::GetEffectData() const {
    std::vector<EffectData> effects;
    for (const TraitSynergyBuffDetailCsv& row : buffDetails)
        effects.emplace_back(row.effectType, row.effectValue, row.effectCalculation, row.effectTarget, EffectConstant::DURATION_ENDLESS,
            row.effectInterval, row.effectTargetId);
    return effects;
}

int TraitSynergyBuffCsv::IndexOfActiveSet(int numberHave) const {
    int best = -1;
    for (size_t i = 0; i < buffRequired.size(); ++i) {
        const int needed = buffRequired[i].setRequired;
        if (needed <= numberHave && (best < 0 || needed >= buffRequired[static_cast<size_t>(best)].setRequired)) best = static_cast<int>(i);
    }
    return best;
}

std::vector<EffectData> TraitSynergyBuffCsv::GetEffectIfMeetRequired(int numberHave) const {
    const int active = IndexOfActiveSet(numberHave);
    return active < 0 ? std::vector<EffectData>() : buffRequired[static_cast<size_t>(active)].GetEffectData();
}

namespace Trait {

void TraitConfigData::Convert() const {
    for (const TraitRarityRateCsv& row : rarityRates)
        if (std::abs(row.GetTotalRate() - 1) > 1e-6f)
            LogHelper::LogErrorFormat("TraitRarityRateData sum != 1 (level {0}: {1})", {row.traitLevel, row.GetTotalRate()});
}

const TraitRarityRateCsv& TraitConfigData::GetRarityRate(int level) const {
    static const TraitRarityRateCsv none;
    if (rarityRates.empty()) return none;
    return rarityRates[static_cast<size_t>(std::clamp(level, 1, static_cast<int>(rarityRates.size())) - 1)];
}

const TraitBuffCsv* TraitConfigData::GetTraitBuff(int id) const {
    const auto row = std::ranges::find(buffs, id, &TraitBuffCsv::id);
    return row == buffs.end() ? nullptr : &*row;
}

const TraitBuffDetailCsv* TraitConfigData::GetTraitBuffDetail(int id, TraitRarity rarity) const {
    const TraitBuffCsv* row = GetTraitBuff(id);
    if (!row) LogHelper::LogErrorFormat("Not exist trait id: {0}", {id});
    if (!row && !buffs.empty()) row = &buffs.front();
    return row ? row->GetTraitBuffDetail(rarity) : nullptr;
}

bool TraitConfigData::TryGetEffectDataFromTrait(int id, TraitRarity rarity, float value, EffectData& effect) const {
    const TraitBuffCsv* row = GetTraitBuff(id);
    const TraitBuffDetailCsv* detail = row ? row->GetTraitBuffDetail(rarity) : nullptr;
    effect = detail ? detail->GetEffectData(value) : EffectData();
    return detail != nullptr;
}

std::vector<EffectData> TraitConfigData::GetActiveEffectDataFromSynergy(TraitSynergy synergy, int numberHave) const {
    const auto row = std::ranges::find(synergyBuffs, synergy, &TraitSynergyBuffCsv::traitSynergy);
    return row == synergyBuffs.end() ? std::vector<EffectData>() : row->GetEffectIfMeetRequired(numberHave);
}

}  // namespace Trait
