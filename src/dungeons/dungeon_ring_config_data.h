#pragma once
#include "battle/enemy/enemy_type.h"
#include "economy/effect_data.h"
#include "foundation/rarity_enum.h"

ENUM(RingDungeonEnhanceType, enhance_hero, enhance_reward)
ENUM(RingEffectRarity, D, C, B, A, S)         // the rarity of a door's bonus in the ring tower; S is the strongest
ENUM(DungeonRingDifficultMode, hard, normal)  // the difficulty of the room to which a card leads
ENUM(HeroPointType, a_s, ss)                  // the rarities A and S; SS and SSS
ENUM(RingBonusType, level, rarity)

// A door of the tower, called a card in the code: the fight behind it, and the bonus that it brings to the ring or the hero.
struct RingDungeonCardData {
    RingDungeonEnhanceType CardType = RingDungeonEnhanceType::enhance_hero;
    RingEffectRarity CardEffectRarity = RingEffectRarity::D;  // sets the strength of the bonus and of the foes
    EffectDataSave CardEffect;
    int32_t CardModeId = 0;  // the id of the room behind the door
    friend bool operator==(const RingDungeonCardData& a, const RingDungeonCardData& b) {
        return a.CardType == b.CardType && a.CardEffectRarity == b.CardEffectRarity && a.CardModeId == b.CardModeId &&
               a.CardEffect.ToEffectData() == b.CardEffect.ToEffectData();
    }
    DESCRIBE(RingDungeonCardData, (CardType, Key("card_type")), (CardEffectRarity, Key("card_rarity")), (CardEffect, Key("card_effect")),
        (CardModeId, Key("card_mode_id")))
};

// By how much the heroes whom the player has chosen for a climb raise the level and the rarity of the ring that it brings.
struct RingBonusValue {
    int level = 0, rarity = 0;
};

// A foe behind a door of the ring tower, with his stats.
struct RingDungeonSpawnMessage {
    EnemyType enemyType = EnemyType::e1;
    BigNumber attackStat, healthStat;
};

namespace Gameplay::Dungeon {

// How often a rarity is drawn, and how much stronger it makes both the card and the foes behind it.
struct RingDungeonRarityConfigCsv {
    RingEffectRarity ringEffectRarity = RingEffectRarity::D;
    float rate = 0, proportionValue = 1;  // proportionValue: multiplies a door's bonus, and the stats of the foes behind it
    DungeonRingDifficultMode difficultMode = DungeonRingDifficultMode::normal;
    DESCRIBE(RingDungeonRarityConfigCsv, ringEffectRarity, rate, proportionValue, difficultMode)
};

// A bonus that a door's card can offer, for the hero or for the ring.
struct RingOptionConfigCsv {
    int32_t id = 0;
    RingDungeonEnhanceType cardType = RingDungeonEnhanceType::enhance_hero;
    float rate = 0;
    EffectType effectType = EffectType::stat_change;
    float limitBaseValue = 0, limitLevelUp = 0;  // the bonus's value at level 1, and what each further level adds
    CalculationType effectCalculation = CalculationType::multiply_add;
    EffectTarget effectTarget = EffectTarget::hero;
    int32_t effectTargetId = 0;  // its meaning depends on effectType: see EffectType

    EffectDataSave GetEffectDataSave(int dungeonLevel, float proportionValue) const;  // proportionValue: the factor of the door's rarity
    DESCRIBE(
        RingOptionConfigCsv, id, cardType, rate, effectType, limitBaseValue, limitLevelUp, effectCalculation, effectTarget, effectTargetId)
};

// A room behind a door. Its spawnId is also the number of foes in it.
struct DungeonRingModeDetailCsv {
    int32_t id = 0;
    int32_t spawnId = 0;  // of the DungeonRingSpawnDataCsv that contains the foes' stats
    std::vector<EnemyType> enemyTypes;
    std::string background;
    DESCRIBE(DungeonRingModeDetailCsv, id, spawnId, enemyTypes, background)
};

// The rooms of one difficulty.
struct DungeonRingModeConfigCsv {
    DungeonRingDifficultMode difficultyMode = DungeonRingDifficultMode::normal;
    std::vector<DungeonRingModeDetailCsv> modeDetails;      // the rooms of this difficulty
    const DungeonRingModeDetailCsv& GetMode(int id) const;  // the row of modeDetails with this id; the first row if none has it
    DESCRIBE(DungeonRingModeConfigCsv, difficultyMode, modeDetails)
};

// The foes' attack and health at one level of the dungeon.
struct DungeonRingSpawnDataLevelCsv {
    int32_t level = 0;
    std::vector<Unit> attackStat, healthStat;
    DESCRIBE(DungeonRingSpawnDataLevelCsv, level, (attackStat, Columns("attack_{0}")), (healthStat, Columns("health_{0}")))
};

// The stats of the foes in a room, by the dungeon's level.
struct DungeonRingSpawnDataCsv {
    int32_t spawnId = 0;
    float numberUpAttack = 1, numberUpHealth = 1;  // factors of the foes' stats for each level past the last row
    std::vector<DungeonRingSpawnDataLevelCsv> spawnData;
    void GetSpawnStat(int level, BigNumber& healthStat, BigNumber& attackStat) const;
    DESCRIBE(DungeonRingSpawnDataCsv, spawnId, numberUpAttack, numberUpHealth, spawnData)
};

// The points that a chosen hero adds for a better ring. They depend on the hero's rarity: a_s is A to S, ss is SS and above.
struct DungeonRingHeroPointConfigCsv {
    HeroPointType heroPointType = HeroPointType::a_s;  // the rarities of heroes that bring these points
    int32_t point = 0;
    DESCRIBE(DungeonRingHeroPointConfigCsv, heroPointType, point)
};

// What the ring gains when the chosen heroes have this many points together.
struct DungeonRingPointBonusConfigCsv {
    int32_t point = 0;
    RingBonusType ringBonusType = RingBonusType::level;
    int32_t bonusValue = 0;  // how many levels or steps of rarity, as ringBonusType says
    DESCRIBE(DungeonRingPointBonusConfigCsv, point, ringBonusType, bonusValue)
};

struct DungeonRingConfigData {
    float dungeonTime = 0;  // seconds for a floor
    std::vector<RingDungeonRarityConfigCsv> ringRarityConfig;
    std::vector<RingOptionConfigCsv> ringOptionConfig;  // the bonuses that a door's card can offer
    std::vector<DungeonRingSpawnDataCsv> spawnDataMap;
    std::vector<DungeonRingModeConfigCsv> modeConfig;  // the rooms behind the doors, for each difficulty
    std::vector<DungeonRingHeroPointConfigCsv> heroPointConfig;
    std::vector<DungeonRingPointBonusConfigCsv> pointBonusConfig;

    // canHaveRarity: whether the card may offer to raise the ring's rarity.
    RingDungeonCardData GetRandomRingDungeonCard(int dungeonLevel, bool canHaveRarity) const;
    const RingDungeonRarityConfigCsv& RarityOf(RingEffectRarity rarity) const;
    // How hard the fight is behind a door whose card has this rarity.
    DungeonRingDifficultMode GetRingDifficultMode(RingEffectRarity rarity) const { return RarityOf(rarity).difficultMode; }
    // The room behind a door. modeId: the CardModeId of the door's card.
    const DungeonRingModeDetailCsv& GetDungeonRingModeDetail(RingEffectRarity rarity, int modeId) const;
    std::vector<RingDungeonSpawnMessage> GetEnemySpawnData(RingEffectRarity rarity, int modeId, int level) const;
    int GetHeroPoint(HeroPointType heroPointType) const;             // the points that a chosen hero of this rarity adds for a better ring
    RingBonusValue GetDungeonRingPointBonusConfig(int point) const;  // the sum of the bonuses of all rows up to `point`
    DESCRIBE(
        DungeonRingConfigData, dungeonTime, ringRarityConfig, ringOptionConfig, spawnDataMap, modeConfig, heroPointConfig, pointBonusConfig)
};

}  // namespace Gameplay::Dungeon
