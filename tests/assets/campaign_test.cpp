#include "battle/enemy/enemy_type.h"
#include "campaign/campaign_config_data.h"
#include "campaign/campaign_helper.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "support/game_test.h"

TEST(Assets, EveryFoeAndEveryPlaceOfTheCampaignIsDrawn) {
    GameTest game;
    auto& resources = Singleton::Of<LoadResourceService>();
    for (const auto& kind : engine::EnumMembers<EnemyType>()) EXPECT_TRUE(resources.LoadCharacterDataAsset(kind.name)) << kind.name;
    const auto* campaign = resources.LoadCsv<Gameplay::Campaign::CampaignConfigData>();
    ASSERT_TRUE(campaign);
    for (int difficulty = 1; difficulty <= 6; ++difficulty)
        for (int map = 1; map <= CampaignConstant::LEVEL_MEDIUM_MAX; ++map) {
            const std::string place = campaign->GetBackground(CampaignHelper::CalculateCampaignLevel(difficulty, map, 1));
            EXPECT_TRUE(std::filesystem::exists(std::filesystem::path(SOURCE_DIR) / "assets/backgrounds" / (place + ".xml"))) << place;
        }
}
