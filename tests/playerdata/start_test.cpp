#include "app/register.h"
#include "app/session.h"
#include "economy/money_service.h"
#include "foundation/ui/ui_service.h"
#include "outside/outside.h"
#include "playerdata/player_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "start/start_game.h"
#include "support/expect_error.h"
#include "support/game_test.h"

TEST(Start, LeadsToTheMainMenu) {
    GameTest game;
    game.Start();
    EXPECT_TRUE(game.IsShown("screen_main_menu"));
    EXPECT_FALSE(game.IsShown("activity_start_game"));
    EXPECT_FALSE(PlayerSaveLoadService::CurrentPlayerId().empty());
}

TEST(Start, MayBeMinimisedWhileItLoads) {
    GameTest game;
    int frames = 0;
    game.afterStep = [&] {
        if (++frames % 5 == 0) game.Game().Step(60);
    };
    game.Start();
    EXPECT_TRUE(game.IsShown("screen_main_menu"));
}

TEST(Start, IsNotDisturbedByTheBackKeyBeforeItsFirstFrame) {
    GameTest game;
    BeginGame(game.Game());
    game.Back();
    game.Game().Pause(true);
    game.Game().Pause(false);
    EXPECT_TRUE(game.PlayUntil([&] { return game.IsShown("screen_main_menu"); }));
}

// At the first start there is no network, so the player has no id yet. He gets it later and keeps what he has won.
TEST(Start, WorksWithoutANetwork) {
    const FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
    for (const bool network : {false, true}) {
        GameTest game(options);
        game.Device().network = network;
        game.Start();
        EXPECT_EQ(PlayerSaveLoadService::CurrentPlayerId().empty(), !network);
        auto& money = PlayerService::Of<MoneyService>();
        EXPECT_EQ(money.GetMoney(MoneyType::gem).GetValueInInteger(), network ? 5 : 0);
        money.SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 5));
    }
}

TEST(Start, IsNotHeldUpByWhatFollowsIt) {
    const ExpectError expected("no list of the banned today");
    GameTest game;
    StartGame::At(StartMoment::Done, []() -> engine::Task<> { throw std::runtime_error("no list of the banned today"); });
    StartGame::At(
        StartMoment::Done, []() -> engine::Task<> { co_await engine::Delay(engine::Unscaled{1e6}, engine::Game::Current().Forever()); });
    game.Start();
    EXPECT_TRUE(Singleton::Of<PlayerSaveLoadService>().IsStart) << "what he wins is saved";
}

// The calendar of events arrives long after the loading screen has closed.
TEST(Start, DoesNotWaitForASlowCalendar) {
    struct SlowCloud : outside::CloudDocuments {
        std::unique_ptr<outside::CloudDocuments> cloud = std::move(outside::Outside::Get().cloud);
        engine::Task<outside::CloudReply> Read(std::string collection, std::string id, engine::Life& life) override {
            if (collection == "server_admin") co_await engine::Delay(engine::Unscaled{30}, life);
            co_return co_await cloud->Read(collection, id, life);
        }
        engine::Task<bool> WriteAll(std::vector<outside::CloudDocument> documents, engine::Life& life) override {
            return cloud->WriteAll(std::move(documents), life);
        }
        engine::Task<bool> Delete(std::string collection, std::string id, engine::Life& life) override {
            return cloud->Delete(collection, id, life);
        }
    };
    GameTest game;
    outside::Outside::Get().cloud = std::make_unique<SlowCloud>();
    game.Start();
    const auto& events = Singleton::Of<ServerAdminLoadService>().EventTimes();
    EXPECT_EQ(events.begin(), events.end());
    EXPECT_FALSE(game.Find("activity_start_game"));
    game.Play(30);
    EXPECT_NE(events.begin(), events.end());
}

namespace {
struct UnstartableService : PlayerServiceBase, IUpdateRealTime {
    void Initialize() override {
        SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
        throw std::runtime_error("its table is missing");
    }
    void CreateOrLoadPlayerCollection() override {}
    void SavePlayerCollection() override {}
    void UpdatePlayerCollection() override {}
    void UpdateRealTime(float) override { ++ticks; }
    static inline int ticks = 0;
};
}  // namespace

TEST(Start, AServiceThatCouldNotBeginIsNotCalledAgain) {
    GameTest game;
    EXPECT_THROW(PlayerService::Of<UnstartableService>(), std::runtime_error);
    game.Play(3);
    EXPECT_EQ(UnstartableService::ticks, 0);
}

TEST(Start, OnePlayerIsPlayedOnceAtATime) {
    const FreshFolder folder;
    AppOptions options;
    options.offscreen = true;
    options.saves = folder / "saves";
    options.cloud = folder / "cloud";
    options.assets = SOURCE_DIR "/assets";
    options.art = BINARY_DIR "/art";
    {
        Session first(options);
        EXPECT_THROW(Session second(options), std::runtime_error);
    }
    EXPECT_NO_THROW(Session again(options));
}

// A step that fails once: the player reads that something went wrong, tries again, and plays.
TEST(Start, CanBeTriedAgain) {
    const ExpectError expected("The game cannot start");
    for (const StartMoment moment : {StartMoment::PlayerLoaded, StartMoment::Services, StartMoment::MainMenu, StartMoment::Play}) {
        GameTest game;
        StartGame::At(moment, [fails = std::make_shared<bool>(true)]() -> engine::Task<> {
            if (std::exchange(*fails, false)) throw std::runtime_error("not now");
            return {};
        });
        bool ready = false;
        Sub(this, MessageId::can_play_game, [&ready](const Message&) { ready = true; });
        BeginGame(game.Game());
        ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_pop_up_confirm"); }, 10)) << static_cast<int>(moment);
        EXPECT_FALSE(ready);
        game.Play(1);
        game.Tap("modal_pop_up_confirm/_buttonYes");
        EXPECT_TRUE(game.PlayUntil([&] { return ready; }, 20)) << static_cast<int>(moment);
        game.Play(1);
        EXPECT_TRUE(game.IsShown("screen_main_menu"));
        EXPECT_EQ(std::ranges::count(game.Find("Screens")->Children(), "screen_main_menu", &engine::Object::TemplateKey), 1)
            << static_cast<int>(moment);
    }
}
