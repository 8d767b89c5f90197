#pragma once
#include "economy/hero_config_data.h"
#include "economy/hero_stat_config_data.h"
#include "economy/stat_row_model.h"
#include "economy/stats.h"
#include "foundation/time_update_service.h"
#include "playerdata/player_service.h"

// The level of a stat in an old save.
struct PlayerStat {
    ::StatType StatType = ::StatType::none;
    int32_t Level = 0;
    DESCRIBE(PlayerStat, (StatType, Key("stat_type")), (Level, Key("level")))
};

// How far the player has upgraded one stat.
struct PlayerEnhanceStat {
    EnhanceStatType Type = EnhanceStatType::NONE;
    int32_t Level = 0;
    DESCRIBE(PlayerEnhanceStat, (Type, Key("enhance_stat_type")), (Level, Key("level")))
};

struct PlayerStatsCollection : BasePlayerComponent {
    engine::Dictionary<StatType, PlayerStat> StatLevels;  // the level of each stat in old saves; now EnhanceStats holds the levels
    engine::Dictionary<EnhanceStatType, PlayerEnhanceStat> EnhanceStats;
    bool IsConvertStat = false;  // whether the levels of an old save have been moved from StatLevels to EnhanceStats
    DESCRIBE(PlayerStatsCollection, (StatLevels, Key("stats_level")), (EnhanceStats, Key("enhance_stat_level")),
        (IsConvertStat, Key("is_convert_stat")))
};

// Keeps the levels that the player has bought on the 22 upgrade lines (EnhanceStatType), knows their prices, and computes the hero's stats from
// these levels and all lasting bonuses.
class PlayerStatsService final : public PlayerServiceOf<PlayerStatsCollection>, public IUpdateRealTime {
public:
    PlayerStatsService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;

    // The levels that the player has bought on the upgrade lines, and the prices of further levels.
    int GetEnhanceStatLevel(EnhanceStatType line);
    const Player::HeroUpgradeStatsCsv& GetHeroUpgradeStatsCsv(EnhanceStatType line) const;
    bool IsUnlockStat(EnhanceStatType line);
    bool IsMaxLevel(EnhanceStatType line);
    EnhanceStatType GetEnhanceStatType(StatType stat);  // the stat's first upgrade line below its highest level, else its last line
    std::vector<EnhanceStatType> GetEnhanceStatTypes(StatType stat) const;
    BigNumber GetCostEnhance(EnhanceStatType line) { return GetCost(line, GetEnhanceStatLevel(line)); }
    // The level that a purchase of `levelAdd` levels leads to.
    static int GetLevelEnhance(int maxLevel, int currentLevel, int levelAdd) { return std::min(currentLevel + levelAdd, maxLevel); }
    static std::span<const StatType> GetStatTypes();      // in the order in which screens list them
    engine::Dictionary<StatType, int> GetStatLevel();     // for each stat: the levels of all its upgrade lines together, at least 1
    std::vector<StatRowModel*> GetSortedStatRowModels();  // one for each upgrade line, in the order of StatSortOrder

    // The hero's stats.
    const Stats& GetPlayerStats() const { return _currentPlayerStats; }
    const BigNumber& GetPlayerStat(StatType stat) const { return _currentPlayerStats.GetStat(stat); }
    const BigNumber& GetStatValue(StatType stat) const { return GetPlayerStat(stat); }
    BigNumber GetEnhanceStatValue(EnhanceStatType line) { return GetHeroUpgradeStatsCsv(line).GetStatValue(GetEnhanceStatLevel(line)); }
    std::string GetValueText(StatType stat) const;
    BigNumber GetPower() const { return {UnitType::normal, PowerOf(_currentPlayerStats)}; }
    double GetPowerGain(EnhanceStatType line);  // the power that the next level of this upgrade would add
    void UpdatePower() { Power = GetPower(); }
    bool IsCritical() const;                                           // decides at random whether the hero's next hit is critical
    using StatDetails = engine::Dictionary<std::string, std::string>;  // the key of the stat's name, and its value
    StatDetails GetOffensiveStatDetails() const;
    StatDetails GetDefensiveStatDetails() const;
    StatDetails GetUtilityStatDetails() const;  // the other stats: speed, range, gold and exp earned, dungeon keys

    // Buys up to `levelAdd` levels, as many as the gold is enough for. False when the line has its highest level.
    bool OnStatEnhance(EnhanceStatType line, int maxLevel, int levelAdd, int& totalLevelAdd);
    void UnlockNewEnhanceStat(EnhanceStatType line);  // gives a line that was locked its first level
    void ModifyBasePlayerStat(EnhanceStatType line);  // updates the hero's stats after the line's level has changed
    void UpdateCurrentPlayerStats();  // works out the hero's stats from the bought levels and all bonuses; publishes nothing
    void OnUpdateStats();             // computes the hero's stats and power anew after a change of the lasting bonuses
    void CheatStatLevel(EnhanceStatType line, int level);

    BigNumber Power;
    bool IsCheatMaxDamage = false;  // for developers: each hit by the hero does enormous damage

protected:
    void MendRecord(PlayerStatsCollection& record) override;

private:
    static double PowerOf(const Stats& stats);
    PlayerEnhanceStat& GetEnhanceStat(EnhanceStatType line);
    BigNumber GetCost(EnhanceStatType line, int level) const;
    void CheckConvertStatData();  // moves the levels of an old save from StatLevels to EnhanceStats, once
    void InitializeFirstLevel();  // raises the first upgrade line of each basic stat from 0 to 1
    void InitializeStats();       // computes all stats from the saved levels
    void PublishStatEnhanced(EnhanceStatType line);

    const Player::HeroConfigData* _heroConfigData = nullptr;
    std::array<const Player::HeroStatConfigData*, ENHANCE_STAT_TYPE_COUNT> _enhanceCostConfig{};
    StatsEnhance _basePlayerStats;  // from the bought levels alone; _currentPlayerStats has all bonuses added
    Stats _currentPlayerStats;
    std::array<std::unique_ptr<StatRowModel>, ENHANCE_STAT_TYPE_COUNT> _statRowModels;
    BigNumber _totalGoldEnhanceSpend;      // gold spent on stats since it was last reported to analytics
    double _timerTrackingGoldEnhance = 0;  // seconds since the gold spent on stats was last reported
};
