#include "battle/enemy/enemy_type.h"
#include "campaign/campaign_config_data.h"
#include "campaign/campaign_helper.h"
#include "engine/camera.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "support/game_test.h"

TEST(Assets, EveryFoeAndEveryPlaceOfTheCampaignIsDrawn) {
    GameTest game;
    auto& resources = Singleton::Of<LoadResourceService>();
    LocalizeService::Initialize().Forget();
    for (const auto& kind : engine::EnumMembers<EnemyType>()) {
        EXPECT_TRUE(resources.LoadCharacterDataAsset(kind.name)) << kind.name;
        EXPECT_TRUE(game.Game().GetTemplates().Has("enemy_" + std::string(kind.name))) << kind.name << ": how he fights, in assets/objects";
        EXPECT_TRUE(LocalizeService::Has("foe_" + std::string(kind.name))) << kind.name << " has no name";
    }
    const auto* campaign = resources.LoadCsv<Gameplay::Campaign::CampaignConfigData>();
    ASSERT_TRUE(campaign);
    auto* const scenery = engine::Object::Make("scenery", &game.Game().World())->Add<engine::Backdrop>();
    for (int difficulty = 1; difficulty <= 11; ++difficulty)
        for (int map = 1; map <= CampaignConstant::LEVEL_MEDIUM_MAX; ++map) {
            const std::string place = campaign->GetScenery(CampaignHelper::CalculateCampaignLevel(difficulty, map, 1));
            EXPECT_TRUE(scenery->Show(place)) << place;
        }
}

// A place has the same boss and the same foes whenever the journey leads there.
TEST(Assets, FoesLiveWhereTheyAreMet) {
    GameTest game;
    const auto& campaign = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Gameplay::Campaign::CampaignConfigData>();
    std::map<std::string, const Gameplay::Campaign::CampaignSpawnConfigCsv*> living;
    for (const auto& row : campaign.spawns) {
        const auto* const first = living.try_emplace(campaign.GetBackground(row.startMap), &row).first->second;
        EXPECT_EQ(row.bossType, first->bossType) << row.startMap;
        EXPECT_EQ(row.enemies, first->enemies) << row.startMap;
    }
    EXPECT_EQ(living.size(), CampaignConstant::PLACE_COUNT);
}
