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
    for (const auto& kind : engine::EnumMembers<EnemyType>()) EXPECT_TRUE(resources.LoadCharacterDataAsset(kind.name)) << kind.name;
    const auto* campaign = resources.LoadCsv<Gameplay::Campaign::CampaignConfigData>();
    ASSERT_TRUE(campaign);
    auto* const scenery = engine::Object::Make("scenery", &game.Game().World())->Add<engine::Backdrop>();
    for (int difficulty = 1; difficulty <= 11; ++difficulty)
        for (int map = 1; map <= CampaignConstant::LEVEL_MEDIUM_MAX; ++map) {
            const std::string place = campaign->GetScenery(CampaignHelper::CalculateCampaignLevel(difficulty, map, 1));
            EXPECT_TRUE(scenery->Show(place)) << place;
        }
}
