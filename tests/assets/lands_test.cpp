#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/hero_service.h"
#include "sidemodes/land/manager_mode_world_land.h"
#include "sidemodes/land/world_land_service.h"
#include "support/game_test.h"

static const WorldLand::WorldLandConfigData& Table() { return PlayerService::Of<WorldLandService>().Config(); }

TEST(Assets, EveryLandHasItsPlaceItsNameAndALevelThatOpensIt) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const Object* map = game.Game().GetTemplates().Make("gameplay_mode_world_land", &game.Game().World());
    std::map<int, int> opened;  // land -> the world's level that opens it
    for (const auto& [level, row] : Table().worldLevelMap)
        if (row.reward.resourceType == ResourceType::land)
            EXPECT_TRUE(opened.emplace(row.reward.resourceId, level).second) << "twice: " << row.reward.resourceId;
    EXPECT_EQ(map->Get<ManagerModeWorldLand>()->lands.size(), Table().landDataMap.size());
    EXPECT_EQ(opened.size() + 1, Table().landDataMap.size());
    std::map<WorldLandClass, int> classes;
    for (const auto& [id, land] : Table().landDataMap) {
        EXPECT_EQ(Table().GetLandUnlockLevelRequired(id), id == WorldLandConstant::LAND_ID_UNLOCK_DEFAULT ? 0 : opened[id]) << id;
        EXPECT_TRUE(LocalizeService::Has(fmt::format("land_id_{}", id)) && LocalizeService::Has(fmt::format("land_id_{}_des", id))) << id;
        EXPECT_TRUE(LoadSpriteService::LoadLandIcon(id)) << id;
        ++classes[land.landClass];
    }
    for (const auto& [which, number] : classes) EXPECT_EQ(number, 4) << engine::EnumName(which);
}

TEST(Assets, EveryHeroGathersAtHomeWhereHisPageSaysSo) {
    GameTest game;
    for (const auto& hero : PlayerService::Of<HeroService>().GetAllHeroesDetails()) {
        const auto* row = Table().GetHeroConfigData(hero.id);
        ASSERT_TRUE(row) << hero.id;
        EXPECT_EQ(row->heroClass, hero.heroClass) << hero.id;
    }
}

TEST(Assets, WorldQuestsAskForLandsThatAreOpenByThen) {
    GameTest game;
    double paid = 0, given = 0;
    std::map<int, int> levels;
    int next = 1;
    for (const auto& [id, quest] : Table().worldQuestMap) {
        EXPECT_EQ(id, next++);
        EXPECT_TRUE(quest.reward.resourceType == ResourceType::money && quest.reward.resourceId == static_cast<int>(MoneyType::soul))
            << "the screen shows souls";
        int worldLevel = 0;  // the level of a player who has claimed just as much soul as the quests so far have cost
        for (double exp = (paid - given) / WorldLandConstant::SOUL_CONVERT_MULTIPLIER;
             const auto* row = Table().GetWorldLevelData(worldLevel + 1); ++worldLevel)
            if ((exp -= static_cast<double>(row->expRequire)) < 0) break;
        const int land = quest.questData.targetId;
        EXPECT_GE(worldLevel, Table().GetLandUnlockLevelRequired(land)) << "quest " << id;
        EXPECT_GT(quest.questData.requireNumber, levels[land]) << "quest " << id;
        EXPECT_LE(quest.questData.requireNumber, WorldLandConstant::LAND_LEVEL_MAX);
        while (levels[land] < quest.questData.requireNumber)
            paid += Table().GetLandData(land)->GetEnhanceCost(++levels[land]).GetValueInDouble();
        given += quest.reward.ToResourceItem().ResourceBigNumber.GetValueInDouble();
    }
}
