#pragma once
#include "economy/effect_data.h"
#include "economy/money_type.h"

ENUM(HeroRarityType, A, S, SS, SSS)
ENUM(WorldLandClass, guardian, scout, adventurer)
// How the player gets a hero.
ENUM(HeroUnlockConditionType, none, seven_day_login, gem, shop_bundle, battle_pass, first_purchase, mine_market, guardian_domain,
    first_ad_bonus, flame_born_pass)
ENUM(SkillTarget, none, aoe, single)

namespace HeroConstant {
inline constexpr int HERO_LEVEL_DEFAULT = 1;
inline constexpr int HERO_LEVEL_MAX = 200;
inline constexpr int HERO_DEFAULT = 101;
inline constexpr int HERO_EXP_PER_ENHANCE = 50;
// The shards that a hero's training costs each time. The training adds HERO_EXP_PER_ENHANCE experience, raised by the player's bonuses.
inline constexpr int EXP_SHARD_NEED_PER_ENHANCE = 1;
inline constexpr float HERO_DODGE_MAX = 0.75f;
}  // namespace HeroConstant

namespace Player {

// What it costs to reach `level` from the level before.
struct HeroLevelConfigCsv {
    int32_t level = 0;
    int32_t expRequire = 0;
    int32_t elderStoneRequire = 0;  // above 0: so many elder stones have to be paid once the hero has the experience
    DESCRIBE(HeroLevelConfigCsv, level, expRequire, elderStoneRequire)
};

// The columns of a row that gives a lasting bonus.
struct HeroEffectCsv {
    EffectType effectType = EffectType::stat_change;
    float effectValue = 0;
    CalculationType effectCalculation = CalculationType::none;
    EffectTarget effectTarget = EffectTarget::self;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType

    EffectData GetEffectData() const;
    DESCRIBE(HeroEffectCsv, effectType, effectValue, effectCalculation, effectTarget, effectTargetId)
};

// An effect that an owned hero gives once he has reached ownedEffectLevel.
struct HeroOwnedEffectLevelCsv : HeroEffectCsv {
    int32_t ownedEffectLevel = 0;
    DESCRIBE(HeroOwnedEffectLevelCsv, ownedEffectLevel)
};

struct HeroDetailConfigCsv {
    int32_t id = 0;
    WorldLandClass heroClass = WorldLandClass::guardian;
    HeroRarityType heroRarity = HeroRarityType::A;
    std::vector<HeroOwnedEffectLevelCsv> ownedEffects;

    std::vector<EffectData> GetOwnedEffectCanHold(int currentLevel) const;  // the bonuses that the hero gives at this level
    std::vector<int> GetUnlockLevel() const;                                // the level at which each of the hero's bonuses begins
    std::vector<HeroOwnedEffectLevelCsv> GetOwnedEffectSortedByLevel() const;
    DESCRIBE(HeroDetailConfigCsv, id, heroClass, heroRarity, ownedEffects)
};

struct HeroSkillEffectDataCsv {
    EffectType effectType = EffectType::stat_change;
    EffectTarget effectTarget = EffectTarget::self;
    float effectValue = 0;
    CalculationType effectCalculation = CalculationType::none;
    float effectDuration = 0;
    float effectInterval = 0;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType

    EffectData GetEffectData() const;
    DESCRIBE(
        HeroSkillEffectDataCsv, effectType, effectTarget, effectValue, effectCalculation, effectDuration, effectInterval, effectTargetId)
};

struct HeroSkillConfigCsv {
    int32_t id = 0;           // the hero's
    int32_t levelUnlock = 0;  // the level at which the hero gets the skill
    SkillTarget skillTarget = SkillTarget::none;
    float skillDamage = 0;  // 1.5 is 150 % of the hero's attack
    float skillDuration = 0;
    float skillInterval = 0;  // seconds between two hits or other actions of a cast; with SkillBase::isRate, how many come a second
    float skillCooldown = 0;
    std::vector<HeroSkillEffectDataCsv> effects;

    // What the skill's description is filled with: damage in percent, interval, duration, cooldown, the first effect's value and duration.
    std::array<float, 6> GetParam() const;
    DESCRIBE(HeroSkillConfigCsv, id, levelUnlock, skillTarget, skillDamage, skillDuration, skillInterval, skillCooldown, effects)
};

// An upgrade line: the player buys its levels with gold.
struct HeroUpgradeStatsCsv {
    EnhanceStatType enhanceStatType = EnhanceStatType::NONE;
    float statUp = 0;  // what each level adds to the stat
    int32_t maxLevel = 0;
    EnhanceStatType enhanceStatTypeUnlock = EnhanceStatType::NONE;  // the upgrade line that opens this line when it reaches levelUnlock
    int32_t levelUnlock = 0;

    BigNumber GetStatValue(int level) const { return {UnitType::normal, statUp * static_cast<float>(level)}; }
    DESCRIBE(HeroUpgradeStatsCsv, enhanceStatType, statUp, maxLevel, enhanceStatTypeUnlock, levelUnlock)
};

// The highest level of an upgrade line.
struct EnhanceStatMaxLevelCsv {
    EnhanceStatType enhanceStatType = EnhanceStatType::NONE;
    int32_t maxLevel = 0;
    DESCRIBE(EnhanceStatMaxLevelCsv, enhanceStatType, maxLevel)
};

// One of the upgrades that gold buys for the hero's stats, such as ATTACK_2, and a level of it.
struct EnhanceStatData {
    ::EnhanceStatType EnhanceStatType = ::EnhanceStatType::NONE;
    int32_t Level = 0;
};

// The upgrades that raise one stat, such as ATTACK_1 to ATTACK_4, in the order in which they are bought, with the highest level of each.
struct StatChildCsv {
    StatType statType = StatType::none;
    std::vector<EnhanceStatMaxLevelCsv> enhanceStatMaxLevelCsv;

    std::vector<EnhanceStatType> GetEnhanceStatTypes() const;
    // Spreads a level over the lines: 150 becomes level 100 on the first line and 50 on the second.
    std::vector<EnhanceStatData> GetEnhanceStatDataList(int level) const;
    DESCRIBE(StatChildCsv, statType, enhanceStatMaxLevelCsv)
};

struct HeroBaseStatCsv {
    StatType statType = StatType::none;
    float value = 0;
    DESCRIBE(HeroBaseStatCsv, statType, value)
};

// The ads that bring experience shards for heroes: how many there are a day, and how many shards each brings.
struct HeroAdConfigCsv {
    int32_t maxNumberWatchAds = 0;
    int32_t expShardAdRewards = 0;
    DESCRIBE(HeroAdConfigCsv, maxNumberWatchAds, expShardAdRewards)
};

// How the player can get a hero, and the price of a hero who is for sale.
struct HeroUnlockConditionCsv {
    int32_t id = 0;
    HeroUnlockConditionType unlockCondition = HeroUnlockConditionType::none;
    int32_t canBuy = 0;  // above 0: the hero is for sale, for spentQuantity of spentMoneyType
    MoneyType spentMoneyType = MoneyType::none;
    int32_t spentQuantity = 0;  // the hero's price
    DESCRIBE(HeroUnlockConditionCsv, id, unlockCondition, canBuy, spentMoneyType, spentQuantity)
};

// A gate: a hero of exactly this level must ascend to go on, and gains the effect by it.
struct HeroAscensionConfigCsv : HeroEffectCsv {
    int32_t heroLevel = 0;  // the level at which the hero must ascend
    int32_t nextLevel = 0;  // the hero's level after the ascension
    int32_t starLevel = 0;  // the hero's stars after this ascension
    int32_t stoneNeed = 0;

    std::string GetOwnedEffectDescription() const;  // the bonus that this ascension brings, such as "Attack +10%"
    DESCRIBE(HeroAscensionConfigCsv, heroLevel, nextLevel, starLevel, stoneNeed)
};

// Values that are the same for all heroes.
struct HeroStatConstantCsv {
    float attackDistance = 0;
    float moveSpeed = 0;  // units a second, times 50: 150 is 3 a second
    DESCRIBE(HeroStatConstantCsv, attackDistance, moveSpeed)
};

// Who the heroes are and how they grow. Rows keep the order in which they are written.
class HeroConfigData {
public:
    static const HeroConfigData& Load();  // an empty one when the files are missing
    void Convert();                       // called after loading: fills the maps from the rows

    bool TryGetHeroDetailConfigCsv(int heroType, HeroDetailConfigCsv& data) const;  // a miss is an error in the log
    std::vector<HeroDetailConfigCsv> GetAllHeroesDetails() const;
    HeroRarityType GetHeroRarity(int heroId) const;
    bool TryGetHeroSkillConfig(int heroId, HeroSkillConfigCsv& data) const;
    HeroUpgradeStatsCsv GetUpgradeStatsCsv(EnhanceStatType line) const;
    StatChildCsv GetStatChildCsv(StatType stat) const;  // the upgrade lines that raise this stat
    // Spreads a level over the upgrade lines of this stat.
    std::vector<EnhanceStatData> GetEnhanceStatDataList(StatType stat, int level) const {
        return GetStatChildCsv(stat).GetEnhanceStatDataList(level);
    }
    // The row of a level. A level past the table's end gets the last row, any other missing level the first.
    HeroLevelConfigCsv GetHeroExpRequireOfLevel(int level) const;
    using Ascension = std::pair<bool, HeroAscensionConfigCsv>;  // whether there is such an ascension, and its row
    Ascension GetHeroAscensionConfig(int heroLevel) const;      // the ascension that a hero of exactly this level needs to go on
    // The last ascension that a hero of this level has behind him. If there is none: false and the first ascension.
    Ascension GetActiveAscension(int heroLevel) const;
    std::vector<EffectData> GetHeroOwnedEffect(int heroType, int currentLevel) const;
    // Whether the hero's lasting bonuses may differ between the two levels. Always true if he has ascended by newLevel.
    bool IsHeroUnlockedNewOwnedEffect(int heroType, int oldLevel, int newLevel) const;

    engine::Dictionary<int32_t, HeroLevelConfigCsv> heroLevelConfigMap;    // by the level
    engine::Dictionary<int32_t, HeroDetailConfigCsv> heroDetailConfigMap;  // by the hero's id
    engine::Dictionary<int32_t, HeroSkillConfigCsv> heroSkillConfigMap;    // by the hero's id
    engine::Dictionary<EnhanceStatType, HeroUpgradeStatsCsv> heroUpgradeStatsMap;
    engine::Dictionary<StatType, StatChildCsv> statChildMap;  // the upgrade lines that raise each stat
    engine::Dictionary<StatType, float> heroBaseStatMap;
    engine::Dictionary<int32_t, HeroUnlockConditionCsv> heroUnlockConditionMap;  // by the hero's id
    engine::Dictionary<int32_t, HeroAscensionConfigCsv> heroAscensionConfigMap;  // by the level at which the hero must ascend
    HeroAdConfigCsv heroAdConfigCsv;
    HeroStatConstantCsv heroStatConstantCsv;

private:
    std::vector<HeroLevelConfigCsv> levels;
    std::vector<HeroDetailConfigCsv> details;
    std::vector<HeroSkillConfigCsv> skills;
    std::vector<HeroUpgradeStatsCsv> upgradeStats;
    std::vector<StatChildCsv> statChildren;  // the upgrade lines of each stat
    std::vector<HeroBaseStatCsv> baseStats;
    std::vector<HeroAdConfigCsv> ads;
    std::vector<HeroUnlockConditionCsv> unlockConditions;
    std::vector<HeroAscensionConfigCsv> ascensions;
    std::vector<HeroStatConstantCsv> constants;

    DESCRIBE(HeroConfigData, levels, details, skills, upgradeStats, statChildren, baseStats, ads, unlockConditions, ascensions, constants)
};

}  // namespace Player
