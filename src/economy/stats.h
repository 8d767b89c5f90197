#pragma once
#include <string>

#include "economy/big_number.h"
#include "economy/stat_type.h"

// One stat as the tables write it.
struct StatData {
    StatType statType = StatType::none;
    std::vector<Unit> allValues;  // the parts of the stat's value, each in a unit of its own

    StatData() = default;
    StatData(StatType type, std::vector<Unit> units) : statType(type), allValues(std::move(units)) {}
    StatData(StatType type, const BigNumber& value) : StatData(type, value.ToUnits()) {}
    DESCRIBE(StatData, statType, allValues)
};

// The stats of one fighter, or those that a thing the player owns adds to them. They are listed in the order in which they were set. A stat that
// was never set is 0.
class Stats {
public:
    static constexpr const char* COLOR_FORMAT = "FFEB04";  // the colour of the numbers in ready-made texts, as RRGGBB

    Stats() = default;
    explicit Stats(std::span<const StatData> stats);

    const BigNumber& GetStat(StatType stat) const;
    BigNumber GetStatCopy(StatType stat) const { return GetStat(stat); }
    float GetUnScalableStat(StatType stat) const { return GetStat(stat).GetUnit(UnitType::normal); }  // for stats that stay small
    // The hero: how fast the attack clip plays, 1 as recorded. Foes and pets: they pause for 1 / attack speed seconds after each attack.
    float GetAttackSpeed() const { return GetUnScalableStat(StatType::attack_speed); }
    float GetCriticalChance() const { return GetUnScalableStat(StatType::critical_chance); }
    float GetDoubleShot() const { return GetUnScalableStat(StatType::double_shot); }  // the chance of two shots at once, 0 to 1
    float GetTripleShot() const { return GetUnScalableStat(StatType::triple_shot); }  // the chance of three shots at once, 0 to 1
    float GetAdvAtk() const { return GetUnScalableStat(StatType::adv_atk); }          // the share that ADVANCE_ATK adds to the attack

    void AddStat(StatType stat, const BigNumber& value);
    void ReplaceStat(StatType stat, const BigNumber& value);

    std::span<const StatType> GetStatTypes() const { return {_order.data(), _count}; }
    // "Attack +10%", a line for each stat.
    std::string GetStatDetailInTextWithColor() const;

private:
    bool Has(StatType stat) const;

    std::array<BigNumber, STAT_TYPE_COUNT> _values;
    std::array<StatType, STAT_TYPE_COUNT> _order{};  // the stats that have a value, in the order in which they were added
    size_t _count = 0;                               // how many entries of _order are in use
};

// The stats that the player has bought on each upgrade line, and the base values that every hero has besides.
class StatsEnhance {
public:
    using Values = std::array<BigNumber, ENHANCE_STAT_TYPE_COUNT>;
    using BaseValues = std::array<float, STAT_TYPE_COUNT>;

    StatsEnhance() = default;
    StatsEnhance(const Values& values, const BaseValues& baseValue) : _values(values), _baseValue(baseValue) {}

    BigNumber GetValue(EnhanceStatType line) const;
    float GetValueFloat(EnhanceStatType line, bool addBaseValue) const;  // addBaseValue: adds what every hero has of the stat
    void SetValue(EnhanceStatType line, const BigNumber& value);         // value: what the line adds to its stat, not its level
    // The hero's stat: the base value, and what all upgrade lines of the stat add.
    BigNumber GetAttack() const;
    BigNumber GetHealth() const;
    BigNumber GetHealthRegen() const;
    double GetCritDamage() const;

private:
    BigNumber Sum(StatType stat, const std::array<EnhanceStatType, 4>& lines) const;

    Values _values;
    BaseValues _baseValue{};
};

// Sent with player_stat_enhance_success: the upgrade line that was raised and the new value of its stat.
struct PlayerStatEnhanceMessage {
    EnhanceStatType StatType = EnhanceStatType::NONE;
    BigNumber currentStat;  // the new value of the stat
};
