#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "app/register.h"
#include "campaign/campaign_messages.h"
#include "economy/money_service.h"
#include "foundation/preferences.h"
#include "growth/ring_service.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/player_event_save_load_service.h"
#include "support/expect_error.h"
#include "support/game_test.h"

namespace fs = std::filesystem;
using engine::ReadStatus;
using engine::Value;

namespace {

// The records of two features that change together: when the player buys a thing, a coin leaves the purse and the thing goes into the bag.
struct Purse : BasePlayerComponent {
    int64_t Coins = 1'000'000;
    DESCRIBE(Purse, (Coins, Key("coins")))
};
struct Bag : BasePlayerComponent {
    int64_t Things = 0;
    bool IsOpen = false;
    DESCRIBE(Bag, (Things, Key("things")), (IsOpen, DeviceOnly))
};
// The record kBagCollection belongs to the combo offers. These tests can use it, as the offers write nothing while no combo is recommended.
constexpr const char *kPurseCollection = "player_moneys", *kBagCollection = "player_segment";

// The player's purse and bag as they were saved last. MakeDeal() buys a thing for a coin and saves both.
struct Trader {
    std::shared_ptr<Purse> purse = PlayerSaveLoadService::Slot<Purse>(kPurseCollection).GetSnapshot();
    std::shared_ptr<Bag> bag = PlayerSaveLoadService::Slot<Bag>(kBagCollection).GetSnapshot();
    // Makes a new purse or bag if none was saved.
    Trader() {
        if (!purse) purse = std::make_shared<Purse>();
        if (!bag) bag = std::make_shared<Bag>();
    }
    void MakeDeal() {
        --purse->Coins;
        PlayerSaveLoadService::Slot<Purse>(kPurseCollection).SaveData(purse);
        ++bag->Things;
        PlayerSaveLoadService::Slot<Bag>(kBagCollection).SaveData(bag);
    }
};

// Loads the player's records without starting the rest of the game.
void Load(GameTest& game) {
    auto& saves = Singleton::Of<PlayerSaveLoadService>();
    auto load = saves.LoadDataAfterFinishLogin(false);
    ASSERT_TRUE(game.PlayUntil([&] { return load.IsDone(); }, 5));
    load.Forget();
    saves.IsStart = true;
}

class SavedPlayer : public testing::Test {
protected:
    fs::path File(const std::string& collection) const { return options.saves / (collection + ".json"); }

    // Starts a process that makes deals until it is killed, several times. Its last deals may be missing, but never half of one.
    void KillTradingProcesses(int rounds) {
        int64_t last = 0;
        for (int round = 0; round < rounds; ++round) {
            int running[2];
            ASSERT_EQ(pipe(running), 0);
            const pid_t child = fork();
            if (child == 0) {
                GameTest game(options);
                Load(game);
                Trader trader;
                for (int deals = 1;; ++deals) {
                    trader.MakeDeal();
                    game.Step(1.0 / 60);
                    // Tells the parent process that it may kill this one: 200 purchases take longer than the game waits before it saves.
                    if (deals == 200 && write(running[1], "!", 1) != 1) _exit(1);
                }
            }
            close(running[1]);
            char sign;
            ASSERT_EQ(read(running[0], &sign, 1), 1);
            close(running[0]);
            usleep(static_cast<useconds_t>(round * 7919 % 60'000));
            kill(child, SIGKILL);
            waitpid(child, nullptr, 0);
            engine::SaveStore store(options.saves);
            Value purse, bag;
            const ReadStatus found = store.Read(kPurseCollection, purse);
            ASSERT_EQ(found, store.Read(kBagCollection, bag));
            if (found == ReadStatus::Absent) continue;  // killed before the first save
            ASSERT_EQ(purse["coins"].AsInt() + bag["things"].AsInt(), 1'000'000) << "round " << round;
            ASSERT_GE(bag["things"].AsInt(), last);
            last = bag["things"].AsInt();
        }
        EXPECT_GT(last, 0);
    }

    const FreshFolder folder;
    const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
};
// For tests that take minutes: only ./test -L slow runs suites whose name begins with Slow.
using SlowSavedPlayer = SavedPlayer;

}  // namespace

TEST_F(SavedPlayer, KilledAtAnyMomentHasNoHalfDeal) { KillTradingProcesses(12); }
TEST_F(SlowSavedPlayer, KilledAThousandTimesHasNoHalfDeal) {
    if (!std::getenv("SLOW")) GTEST_SKIP();
    KillTradingProcesses(1000);
}

TEST_F(SavedPlayer, LosesThreeSecondsAtMostAndNothingWhenMinimisedFirst) {
    for (const bool minimised : {false, true}) {
        int64_t dealt = 0, saved = 0;
        {
            GameTest game(options);
            Load(game);
            Trader trader;
            for (int i = 0; i < 600; ++i) {
                trader.MakeDeal();
                game.Step(1.0 / 60);
            }
            if (minimised) Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
            dealt = trader.bag->Things;
            game.Kill();
        }
        GameTest game(options);
        Load(game);
        saved = Trader().bag->Things;
        EXPECT_LE(dealt - saved, minimised ? 0 : 4 * 60);
        game.Kill();
    }
}

TEST_F(SavedPlayer, OwnsTheCoinsThatWereInTheAirWhenHeLeft) {
    constexpr int treasure = 500'000;
    const auto gold = [] { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold).GetValueInDouble(); };
    for (const int times : {1, 2}) {
        GameTest game(options);
        game.Start();
        EXPECT_GE(gold(), treasure * (times - 1));
        Pub(nullptr, MessageId::campaign_gold_drop, GoldDropMessage{BigNumber(UnitType::normal, treasure), {1, 1}});
        EXPECT_LT(gold(), treasure * times);
        if (times == 1) game.Game().Pause(true);
        else game.Close();
        game.Kill();
    }
    GameTest game(options);
    game.Start();
    EXPECT_GE(gold(), treasure * 2);
}

TEST_F(SavedPlayer, ClosingTheWindowWhileTheGameLoadsLeavesTheSavesAsTheyAre) {
    {
        GameTest game(options);
        game.Start();
        Trader().MakeDeal();
    }
    const auto before = fs::last_write_time(File(kBagCollection));
    for (const int frames : {0, 1, 2, 3, 5, 8, 13}) {
        GameTest game(options);
        BeginGame(game.Game());
        for (int i = 0; i < frames; ++i) game.Step(1.0 / 60);
        game.Close();
    }
    EXPECT_EQ(fs::last_write_time(File(kBagCollection)), before);
}

TEST_F(SavedPlayer, ABrokenOrMissingFileConcernsOnlyItsFeature) {
    const ExpectError expected("is damaged");
    std::string id;
    {
        GameTest game(options);
        game.Start();
        id = PlayerService::Of<PlayerAuthService>().GetPlayerName();
        for (int i = 0; i < 2; ++i) {  // saves twice, so that the files damaged below have a second copy
            PlayerService::Of<RingService>().OnEarnRing({.Id = i + 1});
            Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
            GetSaveStore().Flush();
        }
    }
    for (const char* cut : {"player_auth", "player_rings"}) fs::resize_file(File(cut), fs::file_size(File(cut)) / 2);
    for (const char* end : {"", ".bak"}) fs::remove(File(kPurseCollection) += end);
    {
        GameTest game(options);
        game.Start();
        EXPECT_EQ(PlayerService::Of<PlayerAuthService>().GetPlayerName(), id);
        EXPECT_GE(PlayerService::Of<RingService>().GetRingOwnedNumber(), 1);
        EXPECT_FALSE(PlayerSaveLoadService::Slot(kPurseCollection).HasDeviceCopy() && Trader().purse->Coins != 1'000'000);
    }
    const auto damage = [&] {
        for (const std::string file : {"player_auth", "player_moneys", "player_booster", "player_event_login"})
            for (const char* end : {".json", ".json.bak"}) std::ofstream(options.saves / (file + end)) << "torn" << end;
    };
    damage();
    for (const bool isNews : {true, false}) {
        GameTest game(options);
        game.Start();
        EXPECT_FALSE(PlayerService::Of<PlayerAuthService>().GetPlayerName().empty());
        EXPECT_GE(PlayerService::Of<RingService>().GetRingOwnedNumber(), 1) << "the other collections are not overwritten";
        const auto isTold = [&] { return game.TextOf("modal_pop_up_confirm").find("damaged on the disk") != std::string::npos; };
        EXPECT_EQ(game.PlayUntil(isTold, 10), isNews) << "once";
        for (const char* file : {"player_booster", "player_event_login"})
            for (const char* copy : {".broken", ".bak.broken"}) EXPECT_TRUE(fs::exists(File(file) += copy)) << "it lies where he was told";
    }
    damage();  // a second damaged file must not replace the one that was put aside before, which may have more in it
    GameTest game(options);
    game.Start();
    EXPECT_TRUE(fs::exists(File("player_booster") += ".broken") && fs::exists(File("player_booster") += ".2.broken"));
}

TEST_F(SavedPlayer, HearsThatHisGameCannotBeSaved) {
    const ExpectError expected("could not be written");
    GameTest game(options);
    game.Start();
    fs::create_directories(File(kBagCollection) += ".new/in the way");
    Trader().MakeDeal();
    const auto isTold = [&] {
        GetSaveStore().Flush();
        return game.TextOf("activity_toast_notification").starts_with("Your game cannot be saved");
    };
    EXPECT_TRUE(game.PlayUntil(isTold, 10));
    EXPECT_TRUE(game.PlayUntil([&] { return !isTold(); }, 10));
    EXPECT_TRUE(game.PlayUntil(isTold, 61)) << "again, as long as it lasts";
}

// A feature may save its record before it has ever read it.
TEST_F(SavedPlayer, ARecordThatNobodyReadIsNotOverwritten) {
    struct Bags : PlayerServiceOf<Bag> {
        Bags() : PlayerServiceOf(kBagCollection) {}
    };
    for (const bool isSecond : {false, true}) {
        GameTest game(options);
        Load(game);
        Trader trader;  // reads the records, as another feature would
        if (isSecond) PlayerService::Of<Bags>().SavePlayerCollection();
        else trader.MakeDeal();
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        game.Kill();
    }
    GameTest game(options);
    Load(game);
    EXPECT_EQ(Trader().bag->Things, 1);
}

TEST_F(SavedPlayer, ARecordOfAnotherVersionGetsDefaultsForWhatItLacksAndKeepsWhatOnlyTheOtherKnows) {
    {
        engine::SaveStore store(options.saves);
        store.Put(kBagCollection, Value::Map{{"things", 7}, {"colour", "red"}});
        store.Put("player_auth", Value::Map{{"name", "Marlo"}});
    }
    GameTest game(options);
    Load(game);
    Trader trader;
    EXPECT_EQ(trader.bag->Things, 7);
    trader.MakeDeal();
    Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
    Value bag;
    GetSaveStore().Read(kBagCollection, bag);
    EXPECT_EQ(bag["things"].AsInt(), 8);
    EXPECT_EQ(bag["colour"].AsText(), "red");
    EXPECT_EQ(PlayerService::Of<PlayerAuthService>().GetPlayerName(), "Marlo");
    EXPECT_TRUE(PlayerService::Of<PlayerAuthService>().IsSelectedConflictData());
}

TEST_F(SavedPlayer, EventRecordsAreFoundByTheirEvent) {
    GameTest game(options);
    Load(game);
    auto bag = std::make_shared<Bag>();
    bag->Things = 3;
    PlayerEventSaveLoadService::SaveData(EventType::event_login, bag);
    PlayerEventSaveLoadService::SaveData(EventType::event_thanksgiving, bag);
    EXPECT_EQ(PlayerEventSaveLoadService::GetSnapshot<Bag>(EventType::event_login), bag);
    EXPECT_EQ(PlayerEventSaveLoadService::GetSnapshot<Purse>(EventType::event_login), nullptr);
    EXPECT_EQ(PlayerEventSaveLoadService::GetSnapshot<Bag>(EventType::event_thanksgiving), nullptr);
}
