#include "economy/stats.h"

#include <algorithm>

#include "foundation/localize_service.h"

using enum StatType;
using UpgradeLine = EnhanceStatType;  // one of the upgrades that gold buys for the hero's stats, such as ATTACK_2

Stats::Stats(std::span<const StatData> stats) {
    for (const StatData& stat : stats) ReplaceStat(stat.statType, BigNumber(stat.allValues));
}

bool Stats::Has(StatType stat) const { return std::ranges::find(GetStatTypes(), stat) != GetStatTypes().end(); }

const BigNumber& Stats::GetStat(StatType stat) const {
    static const BigNumber zero;
    const auto index = static_cast<size_t>(stat);
    return index < _values.size() ? _values[index] : zero;
}

void Stats::AddStat(StatType stat, const BigNumber& value) { ReplaceStat(stat, Has(stat) ? GetStat(stat) + value : value); }

void Stats::ReplaceStat(StatType stat, const BigNumber& value) {
    const auto index = static_cast<size_t>(stat);
    if (index >= _values.size()) return;
    if (!Has(stat)) _order[_count++] = stat;
    _values[index] = value;
}

std::string Stats::GetStatDetailInTextWithColor() const {
    std::string text;
    for (const StatType stat : GetStatTypes()) {
        if (!text.empty()) text += '\n';
        text += LocalizeService::GetLocalizedString(engine::EnumName(stat));
        text.append(" <color=#").append(COLOR_FORMAT).append(">+").append(GetStat(stat).GetValueTextInPercent()).append("</color>");
    }
    return text;
}

BigNumber StatsEnhance::GetValue(EnhanceStatType line) const {
    const auto index = static_cast<size_t>(line);
    return index < _values.size() ? _values[index] : BigNumber();
}

float StatsEnhance::GetValueFloat(EnhanceStatType line, bool addBaseValue) const {
    const float value = GetValue(line).GetUnit(UnitType::normal);
    return addBaseValue ? value + _baseValue[static_cast<size_t>(StatHelper::GetParentStatType(line))] : value;
}

void StatsEnhance::SetValue(EnhanceStatType line, const BigNumber& value) {
    const auto index = static_cast<size_t>(line);
    if (index < _values.size()) _values[index] = value;
}

BigNumber StatsEnhance::Sum(StatType stat, const std::array<EnhanceStatType, 4>& lines) const {
    BigNumber sum = GetValue(lines[0]) + GetValue(lines[1]) + GetValue(lines[2]) + GetValue(lines[3]);
    return sum + BigNumber(UnitType::normal, _baseValue[static_cast<size_t>(stat)]);
}

BigNumber StatsEnhance::GetAttack() const {
    return Sum(attack, {UpgradeLine::ATTACK_1, UpgradeLine::ATTACK_2, UpgradeLine::ATTACK_3, UpgradeLine::ATTACK_4});
}

BigNumber StatsEnhance::GetHealth() const {
    return Sum(health, {UpgradeLine::HEALTH_1, UpgradeLine::HEALTH_2, UpgradeLine::HEALTH_3, UpgradeLine::HEALTH_4});
}

BigNumber StatsEnhance::GetHealthRegen() const {
    return Sum(
        health_regen, {UpgradeLine::HEALTH_REGEN_1, UpgradeLine::HEALTH_REGEN_2, UpgradeLine::HEALTH_REGEN_3, UpgradeLine::HEALTH_REGEN_4});
}

double StatsEnhance::GetCritDamage() const {
    return GetValueFloat(UpgradeLine::CRITICAL_DAMAGE_1, false) + GetValueFloat(UpgradeLine::CRITICAL_DAMAGE_2, false) +
           GetValueFloat(UpgradeLine::CRITICAL_DAMAGE_3, false) + GetValueFloat(UpgradeLine::CRITICAL_DAMAGE_4, false) +
           _baseValue[static_cast<size_t>(critical_damage)];
}
