#pragma once
// The tables of the map of lands: the lands, how much each hero gathers there, the world's levels and its quests.
#include <map>

#include "economy/hero_config_data.h"
#include "economy/resource_item.h"
#include "social/quests/quest_service.h"

struct WorldLandConstant {
    static constexpr int LAND_ID_UNLOCK_DEFAULT = 1;
    static constexpr int LAND_LEVEL_MAX = 100;
    static constexpr int HERO_BINDING_NONE = -1;        // in place of a hero's id: no hero works on the land
    static constexpr float IDLE_REWARD_TIME_LOOP = 5;   // seconds of a round, in which each land gathers soul once
    static constexpr double MAX_STORAGE_ROUND = 1440;   // rounds of gathering that fill a land: two hours
    static constexpr int SOUL_CONVERT_MULTIPLIER = 10;  // how much claimed soul also brings one point of the world's experience
};

namespace WorldLand {

struct LandDataCsv {
    int32_t landId = 0;
    WorldLandClass landClass = WorldLandClass::guardian;  // heroes of this class gather more souls here
    int32_t idleSoulBase = 0;                             // soul that the land gathers every IDLE_REWARD_TIME_LOOP seconds
    float idleSoulUp = 0;                                 // what each level of the land adds to idleSoulBase
    Unit enhanceCostBase, enhanceCostUp;                  // the cost of the first level, and what each further level adds

    // The soul that the land gathers every IDLE_REWARD_TIME_LOOP seconds at this level, before all bonuses.
    BigNumber GetIdleSoul(int level) const {
        return BigNumber(UnitType::normal, idleSoulBase) + BigNumber(UnitType::normal, idleSoulUp) * level;
    }
    // The cost of reaching `level`.
    BigNumber GetEnhanceCost(int level) const { return BigNumber() + enhanceCostBase + enhanceCostUp * (level - 1); }
    DESCRIBE(LandDataCsv, landId, (landClass, Columns("class")), idleSoulBase, idleSoulUp,
        (enhanceCostBase, Columns("enhance_cost_base_{0}")), (enhanceCostUp, Columns("enhance_cost_up_{0}")))
};

// The boosts for all lands, by ads and by the special pack. A soul boost is a share of the land's basic income: 0.5 adds half of it.
struct WorldLandAdConfigCsv {
    int32_t maxPerDay = 0;         // the number of ads whose time fills the progress bar
    float timePerAd = 0;           // seconds by which each watched ad prolongs the boost
    float idleSoulMultiplier = 0;  // for the boost by ads
    // For owners of the special pack: the factor of what a land can store, and the share that is added to its income.
    float packMaxStorageMultiplier = 1, packIdleSoulMultiplier = 0;
    DESCRIBE(WorldLandAdConfigCsv, maxPerDay, timePerAd, idleSoulMultiplier, packMaxStorageMultiplier, packIdleSoulMultiplier)
};

struct WorldLevelDataCsv {
    int32_t level = 0;
    int64_t expRequire = 0;   // to rise from the level before
    ResourceItemCsv2 reward;  // may be a land, which is then opened
    DESCRIBE(WorldLevelDataCsv, level, expRequire, reward)
};

// How much more soul a hero gathers.
struct WorldLandHeroConfigCsv {
    int32_t heroId = 0;
    WorldLandClass heroClass = WorldLandClass::guardian;
    float bonusSameClass = 0;  // the share of a land's soul that the hero adds if the land is of his class: 0.5 is 50 %
    float bonusRarity = 0;     // the share that he adds on every land because of his rarity
    DESCRIBE(WorldLandHeroConfigCsv, heroId, (heroClass, Columns("class")), bonusSameClass, bonusRarity)
};

struct WorldQuestCsv {
    int32_t id = 0;
    QuestData questData;  // the target id of the quest is a land
    ResourceItemCsv reward;
    DirectionType directionType = DirectionType::none;  // unused: the quest always leads to its land
    DESCRIBE(WorldQuestCsv, id, questData, reward, directionType)
};

struct WorldLandUnlockRequiredCsv {
    int32_t landId = 0;
    int32_t worldLevelRequired = 0;  // only shown: it is the level's reward that opens the land
    DESCRIBE(WorldLandUnlockRequiredCsv, landId, worldLevelRequired)
};

class WorldLandConfigData {
public:
    void Convert();  // called after loading: fills the maps from the rows
    // Returns null when the table has no such row.
    const WorldLevelDataCsv* GetWorldLevelData(int level) const { return Find(worldLevelMap, level); }
    const LandDataCsv* GetLandData(int landId) const { return Find(landDataMap, landId); }
    const WorldLandHeroConfigCsv* GetHeroConfigData(int heroId) const { return Find(heroConfigMap, heroId); }
    const WorldQuestCsv* GetWorldQuestData(int questId) const { return Find(worldQuestMap, questId); }
    int GetLandUnlockLevelRequired(int landId) const;  // the world level that the player is told to reach for the land

    WorldLandAdConfigCsv adConfig;
    std::map<int32_t, WorldLevelDataCsv> worldLevelMap;  // by world level
    std::map<int32_t, LandDataCsv> landDataMap;
    std::map<int32_t, WorldLandHeroConfigCsv> heroConfigMap;
    std::map<int32_t, WorldQuestCsv> worldQuestMap;  // by the quest's id
    std::map<int32_t, WorldLandUnlockRequiredCsv> worldLandUnlockRequiredMap;

private:
    template <class Row>
    static const Row* Find(const std::map<int32_t, Row>& rows, int32_t key) {
        const auto row = rows.find(key);
        return row == rows.end() ? nullptr : &row->second;
    }
    std::vector<WorldLandAdConfigCsv> buffs;
    std::vector<WorldLevelDataCsv> worldLevels;
    std::vector<LandDataCsv> lands;
    std::vector<WorldLandHeroConfigCsv> heroes;
    std::vector<WorldQuestCsv> quests;
    std::vector<WorldLandUnlockRequiredCsv> unlocks;
    DESCRIBE(WorldLandConfigData, buffs, worldLevels, lands, heroes, quests, unlocks)
};

}  // namespace WorldLand
