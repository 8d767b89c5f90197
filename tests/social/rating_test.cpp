#include "social/rateus/rate_us_service.h"
#include "support/game_test.h"

extern const ModalType modal_setting_2;

namespace {
constexpr const char* kRatingCard = "activity_rate_us";
void PublishSummon(RarityEnum rarity) {
    Pub(&engine::Game::Current(), MessageId::rate_us_summon_item_rarity, std::vector<RarityEnum>{RarityEnum::common, rarity});
}
}  // namespace

TEST(Rating, AsksOnceForEachMomentAndNeverOverAPage) {
    FreshFolder folder;
    {
        GameTest game({.saves = folder / "saves", .cloud = folder / "cloud"});
        game.Start();
        game.Play(1);
        PublishSummon(RarityEnum::epic);
        game.Play(1);
        EXPECT_FALSE(game.IsShown(kRatingCard));
        UIService::OpenModal(modal_setting_2);
        game.Play(1);
        PublishSummon(RarityEnum::legendary);
        game.Play(1);
        EXPECT_FALSE(game.IsShown(kRatingCard)) << "not over a page";
        UIService::CloseModal();
        game.Play(5);
        ASSERT_TRUE(game.IsShown(kRatingCard));
        EXPECT_FALSE(game.IsShown("activity_rate_us/_maybeLater")) << "there is no address to write to";
        game.Tap("activity_rate_us/_closeBtn");
        game.Play(1);
        PublishSummon(RarityEnum::legendary);
        game.Play(5);
        EXPECT_FALSE(game.IsShown(kRatingCard)) << "once for each moment";
        game.Close();
    }
    GameTest game({.saves = folder / "saves", .cloud = folder / "cloud"});
    game.Start();
    RateUsService& rating = PlayerService::Of<RateUsService>();
    EXPECT_TRUE(rating.IsTriggered(RateUsConditionType::summon_item_rarity));
    Pub(&engine::Game::Current(), MessageId::hero_die);
    for (int i = 0; i < 2700; ++i) rating.UpdateRealTime(1);
    game.Play(5);
    EXPECT_FALSE(game.IsShown(kRatingCard)) << "nobody claps when he has just lost";
    Pub(&engine::Game::Current(), MessageId::campaign_stage_change, true);
    game.Play(5);
    ASSERT_TRUE(game.IsShown(kRatingCard)) << "45 minutes are another moment";
    game.Tap("activity_rate_us/_rateUs");
    game.Play(1);
    game.Tap("local_card/_yes");
    game.Play(1);
    EXPECT_FALSE(game.IsShown(kRatingCard));
    EXPECT_FALSE(rating.IsTriggered(RateUsConditionType::pass_map_campaign));
}
