// The developers' tools that carry whole players from one game to another.
#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "foundation/ui/ui_service.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "support/expect_error.h"
#include "support/game_test.h"
#include "uikit/unlock_feature_service.h"

static void SetGems(int gems) { PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, BigNumber(UnitType::normal, gems)); }
static std::string Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueTextInNormal(); }

// Goes on with another saved game: that of the player with the id `name`, or a copy that a developer has saved under `name` (a dump).
static void LoadDumpOrPlayer(GameTest& game, const std::string& name, bool isPlayer) {
    UIService::OpenActivityAsync(ActivityType::activity_reload_game, false, UiConstant::Activities, {name, isPlayer}).Forget();
    ASSERT_TRUE(game.IsShown("activity_reload_game"));
    ASSERT_TRUE(game.PlayUntil([&] { return !game.IsShown("activity_reload_game"); }, 10));
    EXPECT_TRUE(game.IsShown("screen_main_menu"));
}

TEST(Developers, ADumpComesBackUnderItsNameWhateverThatIs) {
    GameTest game;
    game.Start();
    const std::string id = PlayerSaveLoadService::CurrentPlayerId(), name = "../x'; DROP TABLE documents; --";
    auto& campaign = PlayerService::Of<CampaignService>();
    SetGems(500);
    campaign.SavePlayerCollection();
    Singleton::Of<PlayerSaveLoadService>().BindDataToSave(name).Forget();
    game.Play(0.5);
    SetGems(3);
    ASSERT_TRUE(campaign.CheatState(10201));
    auto& features = Singleton::Of<UnlockFeatureService>();
    EXPECT_TRUE(features.IsUnlocked(FeatureType::change_hero));
    LoadDumpOrPlayer(game, "no such dump", false);
    EXPECT_EQ(Gems(), "3");
    LoadDumpOrPlayer(game, name, false);
    EXPECT_EQ(Gems(), "500");
    EXPECT_FALSE(features.IsUnlocked(FeatureType::change_hero)) << "he is at the beginning again";
    EXPECT_EQ(PlayerService::Of<PlayerAuthService>().GetPlayerId(), id);
}

namespace {
struct FailingService : PlayerServiceBase {
    void CreateOrLoadPlayerCollection() override {}
    void SavePlayerCollection() override {}
    void UpdatePlayerCollection() override { throw std::runtime_error("it keeps what it has"); }
};
}  // namespace

TEST(Developers, AServiceThatCannotReadTheDumpLeavesAWayBack) {
    const ExpectError expected("could not be built again");
    GameTest game;
    game.Start();
    PlayerService::Of<FailingService>();
    LoadDumpOrPlayer(game, "no such dump", false);
}

TEST(Developers, AnotherPlayersDataNeverReachesTheDisk) {
    const FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
    {
        GameTest game(options);
        game.Start();
        SetGems(7);
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        game.Play(2);  // until everything has reached the cloud, which is replaced below
        // Another player's document, as the cloud would hold it.
        PlayerMoneyCollection moneys;
        moneys.PlayerId = "somebody";
        moneys.SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 900));
        struct FakeCloud : outside::CloudDocuments {
            engine::Value moneys;
            engine::Task<outside::CloudReply> Read(std::string collection, std::string id, engine::Life& life) override {
                co_await engine::NextFrame(life);
                if (collection == "player_moneys" && id == "somebody") co_return outside::CloudReply{engine::ReadStatus::Found, moneys, {}};
                co_return outside::CloudReply{engine::ReadStatus::Absent, {}, {}};
            }
            engine::Task<bool> WriteAll(std::vector<outside::CloudDocument>, engine::Life&) override { co_return false; }
            engine::Task<bool> Delete(std::string, std::string, engine::Life&) override { co_return false; }
        };
        auto library = std::make_unique<FakeCloud>();
        library->moneys = engine::ToValue(moneys, engine::Store::Cloud);
        outside::Outside::Get().cloud = std::move(library);
        LoadDumpOrPlayer(game, "somebody", true);
        EXPECT_EQ(Gems(), "900");
        game.Play(10);
    }
    GameTest game(options);
    game.Start();
    EXPECT_EQ(Gems(), "7");
}
