#include "campaign/campaign_service.h"

#include <fstream>
#include <sstream>

#include "campaign/campaign_config_data.h"
#include "engine/files.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "heroes/hero_service.h"
#include "support/game_test.h"

using State = CampaignRewardState;

TEST(CampaignHelper, StagesFollowEachOtherAcrossMapsAndDifficulties) {
    const std::pair<int, int> followers[] = {
        {10101, 10102}, {10109, 10110}, {10110, 10201}, {11010, 20101}, {91010, 100101}, {101010, 110101}};
    for (const auto& [stage, next] : followers) {
        EXPECT_EQ(CampaignHelper::GetNextCampaignLevel(stage), next);
        EXPECT_EQ(CampaignHelper::GetPreviousCampaignLevel(next), stage);
        EXPECT_EQ(CampaignHelper::GetLevelGap(stage, next), 1) << stage;
        EXPECT_EQ(CampaignHelper::GetLevelGap(next, stage), 0) << stage;
    }
    EXPECT_EQ(CampaignHelper::GetPreviousCampaignLevel(10101), 10101);
    EXPECT_EQ(CampaignHelper::GetLevelGap(10101, 100101), 900);
}

TEST(CampaignHelper, NamesAStageInThePlayersLanguage) {
    GameTest game({.language = "de-DE"});
    LocalizeService::Initialize().Forget();
    EXPECT_EQ(CampaignHelper::GetLocalizeStage(20203), "Schwer 2-3");
    EXPECT_EQ(CampaignHelper::GetLocalizeStage(100101), "Endlos-1 1-1");
}

TEST(CampaignService, WinsAndLossesMoveThePlayerAndTellWhatIsNew) {
    GameTest game;
    CampaignService& campaign = PlayerService::Of<CampaignService>();
    std::string heard;
    Sub(&campaign, MessageId::campaign_stage_change,
        [&](const Message& m) { heard += (m.As<bool>() ? "won " : "lost ") + std::to_string(campaign.GetCurrentStage()) + ". "; });
    Sub(&campaign, MessageId::campaign_reach_new_max_stage, [&](const Message&) { heard += "new. "; });

    campaign.OnStageLose();
    campaign.OnStageClear();
    campaign.OnStageLose();
    campaign.OnStageClear();
    EXPECT_EQ(heard, "lost 10101. won 10102. new. lost 10101. won 10102. ");
    EXPECT_EQ(campaign.GetMaxStage(), 10102);
}

TEST(CampaignService, OnlyRealStagesCanBeJumpedTo) {
    GameTest game;
    CampaignService& campaign = PlayerService::Of<CampaignService>();
    for (const int wrong : {0, -10101, 101, 10100, 10111, 10011, 11101, 99999}) EXPECT_FALSE(campaign.CheatState(wrong)) << wrong;
    EXPECT_EQ(campaign.GetCurrentStage(), 10101);
    EXPECT_TRUE(campaign.CheatState(100101));
    EXPECT_EQ(campaign.GetMaxStage(), 100101);
}

TEST(CampaignService, DifficultyRewardsAreClaimedInOrder) {
    GameTest game;
    CampaignService& campaign = PlayerService::Of<CampaignService>();
    int level = 0;
    const auto expect = [&](State state, int at) {
        EXPECT_EQ(campaign.GetCampaignRewardState(level), state);
        EXPECT_EQ(level, at);
    };
    campaign.CheatState(30101);
    for (int difficulty = 1; difficulty <= 3; ++difficulty) {
        expect(State::CAN_CLAIM, difficulty);
        campaign.ClaimReward(difficulty);
    }
    expect(State::LOCK, 4);
    campaign.CheatState(91010);
    for (int difficulty = 4; difficulty <= 9; ++difficulty) campaign.ClaimReward(difficulty);
    expect(State::LOCK, -1);
    campaign.OnStageClear();
    expect(State::CAN_CLAIM, -1);
    campaign.ClaimReward(-1);
    expect(State::CLAIMED_ALL, -1);
}

TEST(CampaignTables, ARangeEndsWhereAnotherBegins) {
    Gameplay::Campaign::CampaignConfigData config;
    config.spawns = {{.startMap = 10101, .endMap = 10110, .background = "wood"},
        {.startMap = 10105, .endMap = 10105, .background = "clearing"}, {.startMap = 10201, .endMap = 10202, .background = "hill"}};
    config.Convert();
    const std::pair<int, const char*> cases[] = {
        {10104, "wood"}, {10105, "clearing"}, {10106, "wood"}, {10202, "hill"}, {10203, "hill"}, {90101, "hill"}};
    for (const auto& [stage, place] : cases) EXPECT_EQ(config.GetSpawnConfigData(stage).background, place) << stage;
}

TEST(CampaignTables, LaterDifficultiesGoThroughThePlacesBackwards) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& config = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Gameplay::Campaign::CampaignConfigData>();
    const std::pair<int, const char*> cases[] = {{10101, "Whispering Wood"}, {41010, "Starwire Heights"}, {50101, "Behind the Curtain"},
        {51001, "Mushroom Hollow"}, {120303, "Ember Forge"}};
    for (const auto& [stage, place] : cases) EXPECT_EQ(config.GetLocalizePlace(stage), place) << stage;
}

TEST(CampaignTables, PlacesAreCalledLikeTheirScenery) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    for (int i = 1; i <= 11; ++i) {
        const std::string key = "bg" + std::to_string(i);
        std::ostringstream scenery;
        scenery << std::ifstream(game.Game().GetOptions().assets / "backgrounds" / (key + ".xml")).rdbuf();
        EXPECT_NE(scenery.str().find("title=\"" + LocalizeService::GetLocalizedString("place_" + key) + "\""), std::string::npos) << key;
    }
}

// In the shipped tables no stage lacks foes, gold or a place, and the foes' strength never jumps, not even where the rows end and the numbers are
// calculated.
TEST(CampaignTables, EveryStageHasFoesGoldAndAPlaceAndTheyGoOnGrowing) {
    using namespace Gameplay::Campaign;
    GameTest game;
    auto& tables = Singleton::Of<LoadResourceService>();
    const auto& config = tables.LoadCsvOrEmpty<CampaignConfigData>();
    const auto& levels = tables.LoadCsvOrEmpty<CampaignSpawnLevelConfig>();
    const auto& gold = tables.LoadCsvOrEmpty<CampaignGoldDropConfig>();
    ASSERT_GE(CampaignHelper::GetLevelGap(10101, config.LastStage()), 299);

    CampaignSpawnMessage before, bossBefore;
    BigNumber goldBefore;
    int stage = 10101;
    for (int i = 0; i < 1000; ++i, stage = CampaignHelper::GetNextCampaignLevel(stage)) {
        const bool isPast = stage > config.LastStage();
        const auto foes = isPast ? config.GetEnemySpawnData(stage) : levels.GetEnemySpawnMessage(stage);
        const auto boss = isPast ? config.GetBossSpawnData(stage) : levels.GetBossSpawnMessage(stage);
        const BigNumber left = isPast ? config.GetGoldDrop(stage) : gold.GetEnemyGoldDrop(stage);
        ASSERT_GE(foes.enemyNumber, 1) << stage;
        ASSERT_TRUE(foes.healthStat >= before.healthStat && left >= goldBefore) << stage;
        ASSERT_TRUE(boss.healthStat >= bossBefore.healthStat && boss.healthStat > foes.healthStat) << stage;
        if (i)  // slow foes hit harder, so attack may fall where a new place brings other foes
            for (const float step :
                {foes.healthStat / before.healthStat, foes.attackStat / before.attackStat, boss.attackStat / bossBefore.attackStat}) {
                ASSERT_GT(step, 0.4f) << stage;
                ASSERT_LT(step, 2.5f) << stage;
            }
        const CampaignSpawnConfigCsv& place = config.GetSpawnConfigData(stage);
        ASSERT_FALSE(place.enemies.empty()) << stage;
        before = foes, bossBefore = boss, goldBefore = left;
    }
}

// A damaged save may name a stage or a hero that does not exist. The game takes the nearest stage and another hero instead.
TEST(CampaignRecord, ThatNamesNoStageAndAnUnknownHeroIsMended) {
    const FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
    {
        using engine::Value;
        engine::SaveStore store(options.saves);
        store.Put("player_auth", Value::Map{{"name", "Marlo"}});
        store.Put("player_campaign", Value::Map{{"current_stage", 10111}, {"max_reached_stage", -5}});
        store.Put("player_heroes",
            Value::Map{{"hero_using", 999}, {"hero_owned", Value::Map{{"101", Value::Map{{"hero_type", 101}, {"level", 100'000}}},
                                                               {"7", Value::Map{{"hero_type", 103}, {"level", 4}}}}}});
    }
    GameTest game(options);
    game.Start();
    EXPECT_EQ(PlayerService::Of<CampaignService>().GetCurrentStage(), 10110);
    EXPECT_EQ(PlayerService::Of<CampaignService>().GetMaxStage(), 10110) << "he stands there";
    EXPECT_EQ(PlayerService::Of<HeroService>().GetHeroUsing(), 101);
    EXPECT_EQ(PlayerService::Of<HeroService>().GetHeroLevel(101), 100'000) << "whoever looks for cheats must find it";
    EXPECT_EQ(PlayerService::Of<HeroService>().GetHeroLevel(103), 4) << "filed under another's number";
    EXPECT_TRUE(game.PlayUntil(MessageId::enemy_campaign_die, 60));
}
