#include "economy/effect_data.h"

#include <algorithm>
#include <cmath>

#include "economy/pet_type.h"
#include "foundation/localize_service.h"

using enum CalculationType;

namespace {

// Whether effects of this type have a StatType as their target id.
bool HasStatTarget(EffectType type) {
    return type == EffectType::stat_change || type == EffectType::base_stat_change || type == EffectType::pet_stat_change;
}
// Whether the target id of such an effect is a PetType.
bool HasPetTypeTarget(EffectType type) {
    return type == EffectType::pet_type_attack_speed_change || type == EffectType::pet_type_attack_change;
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) c = static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
    return lower;
}

std::string IncreaseOrDecreaseText(const EffectData& effect) {
    switch (effect.effectCalculation) {
        case sub:
        case multiply_sub: return LocalizeService::GetLocalizedString("decrease");
        case add:
        case multiply_add: return LocalizeService::GetLocalizedString("increase");
        case multiply_percent:
            if (effect.effectValue < 1) return LocalizeService::GetLocalizedString("decrease");
            if (effect.effectValue > 1) return LocalizeService::GetLocalizedString("increase");
            return {};
        case none: break;
    }
    return {};
}

// The translated name of the stat, skill or pet type that effectTargetId stands for; empty if the effect's description names none.
std::string TargetName(const EffectData& effect) {
    const int32_t id = effect.effectTargetId;
    if (HasStatTarget(effect.effectType)) return LocalizeService::GetLocalizedString(engine::EnumName(static_cast<StatType>(id)));
    if (effect.effectType == EffectType::skill_damage_change)
        return LocalizeService::GetLocalizedString("skill_name_" + std::to_string(id));
    if (HasPetTypeTarget(effect.effectType))
        return LocalizeService::GetLocalizedString(ToLower("pet_type_name_" + std::string(engine::EnumName(static_cast<PetType>(id)))));
    return {};
}

// Whether the value is a fraction that reads as a percentage, however it is applied.
bool IsFraction(const EffectData& effect) {
    switch (effect.effectType) {
        case EffectType::hero_dodge:
        case EffectType::all_skill_change_attack:
        case EffectType::skill_damage_change:
        case EffectType::pet_type_attack_speed_change:
        case EffectType::normal_attack_damage_buff: return true;
        default: break;
    }
    const auto stat = static_cast<StatType>(effect.effectTargetId);
    return HasStatTarget(effect.effectType) && (stat == StatType::critical_chance || stat == StatType::critical_damage);
}

}  // namespace

std::string EffectData::GetDescription() const {
    const bool isPercent = IsFraction(*this) || effectCalculation >= multiply_percent;
    const bool isPlain = !isPercent && (effectCalculation == add || effectCalculation == sub);
    const std::string value = engine::Format(isPlain ? "{0:0.###}" : "{0:0.##}", {isPercent ? effectValue * 100 : effectValue});
    return LocalizeService::GetLocalizedString(engine::EnumName(effectType),
        {IncreaseOrDecreaseText(*this), TargetName(*this), value, isPercent ? "%" : "", static_cast<int>(effectDuration), effectInterval});
}

std::string EffectData::GetEffectName() const {
    std::string name(engine::EnumName(effectType));
    if (HasStatTarget(effectType)) return name.append("_").append(engine::EnumName(static_cast<StatType>(effectTargetId)));
    if (HasPetTypeTarget(effectType)) return name.append("_").append(engine::EnumName(static_cast<PetType>(effectTargetId)));
    if (effectType == EffectType::skill_damage_change) return name.append("_").append(std::to_string(effectTargetId));
    return name;
}

void EffectDataSave::InitData(const EffectData& effect) {
    EffectType = effect.effectType;
    EffectTarget = effect.effectTarget;
    EffectCalculation = effect.effectCalculation;
    EffectTargetId = effect.effectTargetId;
    EffectValue = effect.effectValue;
    EffectDuration = effect.effectDuration;
    EffectInterval = effect.effectInterval;
}

EffectData EffectDataSave::ToEffectData() const {
    return {EffectType, EffectValue, EffectCalculation, EffectTarget, EffectDuration, EffectInterval, EffectTargetId};
}

int64_t EffectDataSave::GetKey() const {
    return static_cast<int64_t>(EffectType) << 40 | static_cast<int64_t>(EffectTarget) << 32 | static_cast<uint32_t>(EffectTargetId);
}

EffectDataSave EffectDataSave::Clone() const {
    EffectDataSave clone = *this;
    clone.EffectDuration = clone.EffectInterval = 0;
    return clone;
}

std::vector<EffectDataSave> EffectHelper::CombineEffects(std::span<const EffectDataSave> effects) {
    std::vector<EffectDataSave> combined;
    for (const EffectDataSave& effect : effects) {
        const auto same = std::ranges::find(combined, effect.GetKey(), &EffectDataSave::GetKey);
        if (same == combined.end()) combined.push_back(effect.Clone());
        else same->EffectValue += effect.EffectValue;
    }
    return combined;
}

EffectSums::EffectSums(std::span<const EffectData> effects) {
    for (const EffectData& effect : effects) Add(effect.effectCalculation, effect.effectValue);
}

void EffectSums::Add(CalculationType calculation, float value) {
    const auto index = static_cast<size_t>(calculation);
    if (index >= _sums.size()) return;
    _sums[index] += value;
    _presentMask |= 1u << index;
}

void EffectSums::Remove(CalculationType calculation, float value) {
    const auto index = static_cast<size_t>(calculation);
    if (index >= _sums.size() || !Has(calculation)) return;
    _sums[index] -= value;
    // A sum that is nearer to 0 than this counts as 0. Floats rarely come back to exactly 0, and the rest would be applied as a tiny factor.
    constexpr float kNothing = 1e-5f;
    if (std::abs(_sums[index]) > kNothing) return;
    _sums[index] = 0;
    _presentMask &= ~(1u << index);
}

BigNumber EffectHelper::CalculateEffectValue(const BigNumber& base, const EffectSums& sums) {
    BigNumber value = base;
    if (sums.Has(add)) value = value + BigNumber(UnitType::normal, sums[add]);
    if (sums.Has(sub)) value = value - BigNumber(UnitType::normal, sums[sub]);
    if (sums.Has(multiply_percent)) value = value * sums[multiply_percent];
    if (sums.Has(multiply_add)) value = value + value * sums[multiply_add];
    if (sums.Has(multiply_sub)) value = value - value * sums[multiply_sub];
    return value;
}

float EffectHelper::CalculateEffectValue(float base, const EffectSums& sums) {
    float value = base;
    if (sums.Has(add)) value += sums[add];
    if (sums.Has(sub)) value -= sums[sub];
    if (sums.Has(multiply_percent)) value *= sums[multiply_percent];
    if (sums.Has(multiply_add)) value += value * sums[multiply_add];
    if (sums.Has(multiply_sub)) value = std::max(value - value * sums[multiply_sub], 0.0f);
    return value;
}

Stats EffectHelper::GetStatChangeFromEffects(std::span<const EffectData> effects, const Stats& baseStats) {
    Stats stats = baseStats;
    std::array<EffectSums, STAT_TYPE_COUNT> sums;
    std::vector<StatType> changed;
    for (const EffectData& effect : effects) {
        const auto index = static_cast<size_t>(effect.effectTargetId);
        if (index >= sums.size()) continue;
        const auto stat = static_cast<StatType>(index);
        if (std::ranges::find(changed, stat) == changed.end()) changed.push_back(stat);
        sums[index].Add(effect.effectCalculation, effect.effectValue);
    }
    for (const StatType stat : changed) stats.ReplaceStat(stat, CalculateEffectValue(stats.GetStat(stat), sums[static_cast<size_t>(stat)]));
    return stats;
}
