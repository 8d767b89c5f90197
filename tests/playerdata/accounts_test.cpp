// One player with two devices, who signs in, plays on either of them, and may lose what is saved on one or in the cloud.
#include "playerdata/accounts.h"

#include <sqlite3.h>

#include "battle/pets/pet_bridges.h"
#include "economy/player_stats_service.h"
#include "economy/resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/preferences.h"
#include "foundation/questions.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"
#include "playerdata/player_collections.h"
#include "start/account/firebase_service.h"
#include "support/expect_error.h"
#include "uikit/notification_service.h"

extern const ModalType modal_account, modal_select_language;

TEST_F(Accounts, AGuestWritesNothingToTheCloudAndABoundPlayerAll) {
    GameTest game(first);
    game.Start();
    const std::string id = PlayerSaveLoadService::CurrentPlayerId();
    SetGems(500);
    game.Play(70);
    EXPECT_EQ(ReadFromCloud(game, "player_moneys", id), engine::ReadStatus::Absent);
    Bind(game, "marlo@example.org");
    EXPECT_FALSE(game.IsShown("modal_account"));
    EXPECT_EQ(PlayerSaveLoadService::CurrentPlayerId(), id);
    engine::Value auth;
    EXPECT_EQ(ReadFromCloud(game, "player_moneys", id), engine::ReadStatus::Found);
    EXPECT_EQ(ReadFromCloud(game, "player_auth", id, &auth), engine::ReadStatus::Found);
    for (const auto& [key, value] : auth.AsMap()) EXPECT_EQ(key.find("IsSelected"), key.npos) << "the choice belongs to the device";
    EXPECT_EQ(ReadFromCloud(game, "player_moneys", "' OR 1=1 --"), engine::ReadStatus::Absent);
}

TEST_F(Accounts, TheSecondDeviceShowsBothGamesAndTheChoiceHoldsForEverything) {
    PlayOnFirstDevice();
    {
        GameTest game(second);
        BindSecondDevice(game);
        game.Kill();  // the game is killed while it asks which copy to keep
    }
    {
        GameTest game(second);
        ASSERT_TRUE(StartAsksWhichCopy(game)) << "it asks again";
        EXPECT_EQ(game.TextOf("localData/gemTxt"), "7");
        EXPECT_EQ(game.TextOf("cloudData/gemTxt"), "500");
        game.Back();
        game.Tap("cloudData/selectBtn");
        TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");
        ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("screen_main_menu"); }, 10));
        EXPECT_EQ(Gems(), "500");
    }
    {
        GameTest game(second);
        game.Start();
        EXPECT_EQ(Gems(), "500");
    }
    GameTest game(first);
    EXPECT_TRUE(StartAsksWhichCopy(game)) << "the account was last played elsewhere";
}

// While a strong player's game runs, a weak copy from the cloud replaces it: pets, bonuses and red dots of the strong one must go.
TEST_F(Accounts, NothingOfTheOtherGameIsLeft) {
    const auto attack = [] { return PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack).GetValueInDouble(); };
    const auto shines = [](NotificationType place) {
        return Singleton::Of<NotificationService>().CheckCanShowNotification(place) != ShowNotificationType::none;
    };
    const NotificationType dots[] = {
        NotificationType::weapon, NotificationType::armor, NotificationType::pet, NotificationType::skill, NotificationType::item_linking};
    PlayOnFirstDevice();
    GameTest game(second);
    game.Start();
    Asked().maxCampaignStage = [] { return 999'999; };
    const double poor = attack();
    for (int id = 1; id <= 21; ++id)
        for (const ResourceType kind : {ResourceType::gear_weapon, ResourceType::gear_armor, ResourceType::pet, ResourceType::skill})
            ResourceService::Add({kind, kind == ResourceType::skill ? 100 + id : id, 50}, EarnSource::campaign_idle, "");
    PlayerService::Of<GearService>().QuickEquip(GearType::weapon);
    PlayerService::Of<PetService>().QuickEquip();
    PlayerService::Of<SkillService>().QuickEquip();
    game.Play(1);
    ASSERT_GT(attack(), 3 * poor);
    ASSERT_TRUE(game.Game().World().GetBelow<PetBehaviour>(false));
    for (const NotificationType dot : dots) EXPECT_TRUE(shines(dot)) << engine::EnumName(dot);

    Bind(game, "marlo@example.org");
    TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");
    game.Tap("cloudData/selectBtn");
    TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("screen_main_menu"); }, 10));
    game.Play(2);
    EXPECT_DOUBLE_EQ(attack(), poor);
    EXPECT_FALSE(game.Game().World().GetBelow<PetBehaviour>(false));
    for (const NotificationType dot : dots) EXPECT_FALSE(shines(dot)) << engine::EnumName(dot);
}

TEST_F(Accounts, WhoHasYetToChooseLosesNothingMeanwhile) {
    PlayOnFirstDevice();
    {
        GameTest game(second);
        BindSecondDevice(game);
        game.Kill();
    }
    for (const int gems : {7, 8}) {
        GameTest game(second);
        game.Device().network = false;
        game.Start();
        EXPECT_EQ(Gems(), std::to_string(gems));
        SetGems(8);  // the player now has 8 gems and closes the game without choosing
    }
}

// While the cloud does not answer or cannot be read, the player plays on from what his device has saved, and nothing is written to the cloud.
TEST_F(Accounts, ACloudThatCannotBeReadLocksNobodyOut) {
    PlayOnFirstDevice();
    struct BrokenCloud : outside::CloudDocuments {
        explicit BrokenCloud(bool neverAnswers) : neverAnswers(neverAnswers) {}
        const bool neverAnswers;
        engine::Task<outside::CloudReply> Read(std::string, std::string, engine::Life& life) override {
            co_await engine::Delay(engine::Unscaled{neverAnswers ? 1e6 : 0.1}, life);
            co_return outside::CloudReply{};
        }
        engine::Task<bool> WriteAll(std::vector<outside::CloudDocument>, engine::Life&) override {
            ADD_FAILURE() << "written";
            co_return false;
        }
        engine::Task<bool> Delete(std::string, std::string, engine::Life&) override {
            ADD_FAILURE() << "deleted";
            co_return false;
        }
    };
    int gems = 500;
    for (const bool neverAnswers : {false, true}) {
        const ExpectError expected("[LOAD FROM ");
        GameTest game(first);
        outside::Outside::Get().cloud = std::make_unique<BrokenCloud>(neverAnswers);
        game.Start();
        EXPECT_EQ(Gems(), std::to_string(gems));
        SetGems(++gems);
        game.Play(130);
    }
}

// The cloud's database is cut off or has an unreadable part. The cloud starts again with what can still be read, and the device sends it the rest.
TEST_F(Accounts, ADamagedCloudBeginsAnew) {
    PlayOnFirstDevice();
    const ExpectError expected("the local cloud");
    for (const bool isTorn : {true, false}) {
        const fs::path file = first.cloud / "cloud.sqlite";
        if (isTorn) fs::resize_file(file, 5000);
        else std::ofstream(file) << "nothing that anybody could read";
        GameTest game(first);
        game.Start();
        EXPECT_EQ(Gems(), "500");
        const std::string id = PlayerSaveLoadService::CurrentPlayerId();
        game.Play(70);
        EXPECT_EQ(ReadFromCloud(game, "player_moneys", id), engine::ReadStatus::Found);
        EXPECT_EQ(ReadFromCloud(game, "server_admin", "event_times_new_1"), engine::ReadStatus::Found);
    }
}

// The player signs in on a new device, and one of his records in the cloud is damaged. He gets all others.
TEST_F(Accounts, ATornRecordInTheCloudConcernsOnlyItsFeature) {
    PlayOnFirstDevice();
    fs::remove_all(first.saves);
    sqlite3* tool = nullptr;
    ASSERT_EQ(sqlite3_open((first.cloud / "cloud.sqlite").c_str(), &tool), SQLITE_OK);
    sqlite3_exec(tool, "UPDATE documents SET body = substr(body, 1, 50) WHERE collection = 'player_quests'", nullptr, nullptr, nullptr);
    ASSERT_EQ(sqlite3_changes(tool), 1);
    sqlite3_close(tool);
    const ExpectError expected("player_quests is damaged");
    GameTest game(first);
    game.Start();
    EXPECT_EQ(Gems(), "500");
}

TEST_F(Accounts, WhatLiesOnlyInTheCloudIsWaitedFor) {
    PlayOnFirstDevice();
    fs::remove_all(first.saves);
    GameTest game(first);
    game.Device().network = false;
    ASSERT_TRUE(BeginAndWaitForView(game, "modal_pop_up_confirm"));
    game.Device().network = true;
    TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");
    ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("screen_main_menu"); }, 20));
    EXPECT_EQ(Gems(), "500") << "an empty device never wins";
}

// The player makes progress on a second device. Meanwhile the first one starts without a network, is in the background for a day, fights on by
// itself, or is closed without comparing its game with the cloud.
TEST_F(Accounts, NewerProgressInTheCloudIsNotOverwritten) {
    for (const std::string meanwhile : {"offline", "in the background", "fighting", "closed"}) {
        SCOPED_TRACE(meanwhile);
        const GameTest::Options home{.saves = folder / meanwhile / "home", .cloud = folder / meanwhile / "cloud"};
        const GameTest::Options away{.saves = folder / meanwhile / "away", .cloud = home.cloud};
        std::optional<GameTest> game(std::in_place, home);
        game->Start();
        SetGems(500);
        Bind(*game, "marlo@example.org");
        if (meanwhile == "in the background") game->Game().Pause(true);
        if (meanwhile == "offline") {
            game.reset();
            game.emplace(home);
            game->Device().network = false;
            game->Start();
        }
        {
            GameTest other(away);
            BindSecondDevice(other);
            Choose(other, "cloudData");
            SetGems(900);
            other.Play(70);
        }
        game->Device().network = true;
        if (meanwhile == "closed") {
            game.reset();
            game.emplace(home);
            BeginGame(game->Game());
        } else if (meanwhile != "fighting") {
            game->Device().clock = game->Device().clock + Duration::FromDays(1);
            game->Game().Pause(false);
        }
        ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("activity_data_conflict_select"); }, 70));
        EXPECT_EQ(game->TextOf("cloudData/gemTxt"), "900");
        Choose(*game, "cloudData");
        EXPECT_EQ(Gems(), "900");
    }
}

// While one device asks which copy to keep, the player goes on with the other device. So his answer is about a copy that is out of date.
TEST_F(Accounts, AnAnswerToAnOldQuestionCostsNothing) {
    for (const std::string side : {"localData", "cloudData"}) {
        SCOPED_TRACE(side);
        const GameTest::Options home{.saves = folder / side / "home", .cloud = folder / side / "cloud"};
        const GameTest::Options away{.saves = folder / side / "away", .cloud = home.cloud};
        std::optional<GameTest> game(std::in_place, home);
        game->Start();
        SetGems(500);
        Bind(*game, "marlo@example.org");
        GameTest other(away);
        BindSecondDevice(other);
        Choose(other, "cloudData");
        for (const int gems : {900, 990}) {
            other.Game().MakeCurrent();
            SetGems(gems);
            other.Play(70);
            game->Game().MakeCurrent();
            ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("activity_data_conflict_select"); }, 70));
        }
        Choose(*game, side.c_str());
        game.reset();
        game.emplace(home);
        ASSERT_TRUE(StartAsksWhichCopy(*game));
        EXPECT_EQ(game->TextOf("cloudData/gemTxt"), "990");
    }
}

// The player has chosen the device's copy, but for some minutes the cloud can only be read. Until it can be written, its own copy stays whole there.
// The player is not asked again.
TEST_F(Accounts, AChoiceThatHasNotReachedTheCloudIsSentAgain) {
    struct FullCloud : outside::CloudDocuments {
        const std::unique_ptr<outside::CloudDocuments> cloud = std::move(outside::Outside::Get().cloud);
        bool hasRoom = false;
        engine::Task<outside::CloudReply> Read(std::string collection, std::string id, engine::Life& life) override {
            return cloud->Read(collection, id, life);
        }
        engine::Task<bool> WriteAll(std::vector<outside::CloudDocument> documents, engine::Life& life) override {
            co_return hasRoom&& co_await cloud->WriteAll(std::move(documents), life);
        }
        engine::Task<bool> Delete(std::string collection, std::string id, engine::Life& life) override {
            co_return hasRoom&& co_await cloud->Delete(collection, id, life);
        }
    };
    {
        GameTest game(first);
        game.Start();
        SetGems(500);
        PlayerService::Of<HeroService>().SavePlayerCollection();
        Bind(game, "marlo@example.org");
    }
    GameTest game(second);
    BindSecondDevice(game);
    auto full = std::make_unique<FullCloud>();
    bool& hasRoom = full->hasRoom;
    outside::Outside::Get().cloud = std::move(full);
    Choose(game, "localData");
    const std::string id = PlayerSaveLoadService::CurrentPlayerId();
    for (const bool isKept : {false, true}) {
        SCOPED_TRACE(isKept);
        hasRoom = isKept;
        EXPECT_FALSE(game.PlayUntil([&] { return game.IsShown("activity_data_conflict_select"); }, 130));
        engine::Value moneys;
        ReadFromCloud(game, "player_moneys", id, &moneys);
        BigNumber gems;
        gems.Load(moneys["moneys"]["gem"]["money_value"]);
        EXPECT_EQ(gems.GetValueInInteger(), isKept ? 7 : 500);
        EXPECT_EQ(ReadFromCloud(game, "player_heroes", id), isKept ? engine::ReadStatus::Absent : engine::ReadStatus::Found);
    }
}

// Yesterday's copy of the saves' folder is put back, and the cloud has what was played since.
TEST_F(Accounts, AnOlderCopyAsksBeforeItTakesTheNewersPlace) {
    PlayOnFirstDevice();
    fs::copy(first.saves, folder / "yesterday", fs::copy_options::recursive);
    {
        GameTest game(first);
        game.Start();
        SetGems(900);
        game.Play(70);
    }
    fs::remove_all(first.saves);
    fs::copy(folder / "yesterday", first.saves, fs::copy_options::recursive);
    {
        GameTest game(first);
        game.Device().network = false;  // the player plays for a long time without a network
        game.Start();
        for (int saves = 0; saves < 100; ++saves) {
            SetGems(500);
            Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        }
        game.Device().network = true;
        EXPECT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_data_conflict_select"); }, 130));
    }
    GameTest game(first);
    ASSERT_TRUE(StartAsksWhichCopy(game));
    EXPECT_EQ(game.TextOf("localData/gemTxt"), "500");
    EXPECT_EQ(game.TextOf("cloudData/gemTxt"), "900");
    Choose(game, "cloudData");
    EXPECT_EQ(Gems(), "900");
}

// A record's file and its second copy are gone, or the cloud has lost the account's record. What is left elsewhere must not be overwritten.
TEST_F(Accounts, ACollectionComesFromWhereItStillIs) {
    PlayOnFirstDevice();
    for (const char* end : {".json", ".json.bak"}) fs::remove(first.saves / (std::string("player_moneys") + end));
    {
        GameTest game(first);
        game.Start();
        EXPECT_EQ(Gems(), "500");
    }
    {
        GameTest game(first);
        game.Start();
        outside::Outside::Get().cloud->Delete("player_auth", PlayerSaveLoadService::CurrentPlayerId(), game.Game().Forever()).Forget();
        game.Kill();
    }
    GameTest game(first);
    ASSERT_TRUE(StartAsksWhichCopy(game));
    EXPECT_EQ(game.TextOf("cloudData/gemTxt"), "500");
}

TEST_F(Accounts, WhatTheDeviceCannotReadComesBackFromTheCloud) {
    const ExpectError expected("is damaged");
    PlayOnFirstDevice();
    Damage(first.saves / "player_moneys.json");
    GameTest game(first);
    game.Start();
    EXPECT_EQ(Gems(), "500");
}

// The device's record is damaged and there is no network, so the game can't know whether the cloud has a sound one.
// The cloud's record must stay as it is until the player has chosen between the two.
TEST_F(Accounts, WhatTheDeviceLostIsNotOverwrittenInTheCloud) {
    const ExpectError expected("is damaged");
    PlayOnFirstDevice();
    Damage(first.saves / "player_moneys.json");
    {
        GameTest game(first);
        game.Device().network = false;
        game.Start();
        SetGems(3);
        game.Play(5);
        game.Device().network = true;
        EXPECT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_data_conflict_select"); }, 130));
    }
    GameTest game(first);
    ASSERT_TRUE(StartAsksWhichCopy(game)) << "it asks again";
    EXPECT_EQ(game.TextOf("localData/gemTxt"), "3");
    EXPECT_EQ(game.TextOf("cloudData/gemTxt"), "500");
}

// If the device is lost, the cloud has either the new hero or the gems that were paid for him.
TEST_F(Accounts, WhatIsBoughtReachesTheCloudTogetherWithItsPrice) {
    GameTest game(first);
    game.Start();
    SetGems(1000);
    PlayerService::Of<HeroService>().SavePlayerCollection();
    Bind(game, "marlo@example.org");
    const std::string id = PlayerSaveLoadService::CurrentPlayerId();
    game.Play(80);
    ASSERT_EQ(PlayerService::Of<HeroService>().BuyHero(103), LogicCode::SUCCESS);
    bool arrived = false;
    for (int second = 0; second < 70; ++second) {
        game.Play(1);
        engine::Value moneys, heroes;
        ReadFromCloud(game, "player_moneys", id, &moneys);
        ReadFromCloud(game, "player_heroes", id, &heroes);
        BigNumber gems;
        gems.Load(moneys["moneys"]["gem"]["money_value"]);
        arrived = heroes["hero_owned"].Find("103");
        ASSERT_EQ(gems.IsGreaterThanZero(), !arrived) << "after " << second << " seconds";
    }
    EXPECT_TRUE(arrived);
}

// A hero won while the cloud does not answer reaches it after the next start, although nothing saves his collection again.
TEST_F(Accounts, WhatWasPlayedWithoutTheCloudReachesItAfterTheNextStart) {
    const ExpectError expected("the cloud does not answer");
    PlayOnFirstDevice();
    for (const int hero : {103, 104}) {
        {
            GameTest game(first);
            game.Start();
            std::ofstream(first.cloud / "unreachable");
            PlayerService::Of<HeroService>().OnEarnNewHero(hero);
            SaveSlot& heroes = PlayerSaveLoadService::Slot("player_heroes");
            if (hero == 104)
                Singleton::Of<PlayerSaveLoadService>().SendToCloud(),
                    heroes.SaveOffline();  // the device saves before the cloud has answered
            game.Play(70);
        }
        fs::remove(first.cloud / "unreachable");
        GameTest game(first);
        game.Start();
        game.Play(70);
        engine::Value heroes;
        EXPECT_EQ(ReadFromCloud(game, "player_heroes", PlayerSaveLoadService::CurrentPlayerId(), &heroes), engine::ReadStatus::Found);
        EXPECT_NE(heroes["hero_owned"].Find(std::to_string(hero)), nullptr) << hero;
        EXPECT_EQ(heroes.Find("device:unsent"), nullptr) << "that is the device's own business";
    }
}

// All records of the account are deleted from the cloud while the game is open. If the next save sent only the records that have changed since,
// half a game would lie in the cloud.
TEST_F(Accounts, AGameThatHasGoneFromTheCloudComesBackAsAWholeOrNotAtAll) {
    PlayOnFirstDevice();
    std::string id;
    const auto count = [&](GameTest& game) {
        return std::ranges::count_if(kPlayerCollections,
            [&](std::string_view name) { return ReadFromCloud(game, std::string(name), id) == engine::ReadStatus::Found; });
    };
    std::ptrdiff_t all = 0;
    {
        GameTest game(first);
        game.Start();
        game.Play(65);
        id = PlayerSaveLoadService::CurrentPlayerId();
        all = count(game);
        for (const std::string_view name : kPlayerCollections)
            outside::Outside::Get().cloud->Delete(std::string(name), id, game.Game().Forever()).Forget();
        game.Play(1);
        ASSERT_EQ(count(game), 0);
        SetGems(600);
        game.Close();
        EXPECT_EQ(count(game), 0);
    }
    GameTest game(first);
    game.Start();
    game.Play(130);
    EXPECT_GE(count(game), all);
    EXPECT_EQ(Gems(), "600");
}

TEST_F(Accounts, ADeletionThatFailsHalfWayLeavesTheCloudWhole) {
    const ExpectError expected("could not be deleted");
    GameTest game(first);
    game.Start();
    PlayerService::Of<HeroService>().SavePlayerCollection();
    Bind(game, "marlo@example.org");
    const std::string id = PlayerSaveLoadService::CurrentPlayerId();
    struct CloudFailingToDelete : outside::CloudDocuments {
        std::unique_ptr<outside::CloudDocuments> cloud;
        engine::Task<outside::CloudReply> Read(std::string collection, std::string id, engine::Life& life) override {
            return cloud->Read(collection, id, life);
        }
        engine::Task<bool> WriteAll(std::vector<outside::CloudDocument> documents, engine::Life& life) override {
            return cloud->WriteAll(std::move(documents), life);
        }
        engine::Task<bool> Delete(std::string collection, std::string id, engine::Life& life) override {
            if (collection != "player_moneys") return cloud->Delete(collection, id, life);
            return []() -> engine::Task<bool> { co_return false; }();
        }
    };
    auto stubborn = std::make_unique<CloudFailingToDelete>();
    stubborn->cloud = std::move(outside::Outside::Get().cloud);
    outside::Outside::Get().cloud = std::move(stubborn);
    auto deletion = Singleton::Of<PlayerSaveLoadService>().DeletePlayerAsync();
    ASSERT_TRUE(game.PlayUntil([&] { return deletion.IsDone(); }, 5));
    deletion.Forget();
    EXPECT_EQ(ReadFromCloud(game, "player_heroes", id), engine::ReadStatus::Found) << "what had gone is sent again";
}

// The record of who plays is lost. The game restores it from the second copy, or asks the player if that is lost, too. It never makes him a guest
// without asking.
TEST_F(Accounts, ADeviceThatHasForgottenWhoPlaysAsks) {
    const ExpectError expected("is damaged");
    PlayOnFirstDevice();
    std::string id;
    for (const fs::path& file : {fs::path(first.saves) += ".device", first.cloud / "accounts.json"}) {
        SCOPED_TRACE(file);
        fs::resize_file(file, fs::file_size(file) / 2);
        {
            GameTest game(first);
            game.Start();
            EXPECT_TRUE(PlayerAuthService::IsAccountConnectedToAnyProvider());
            EXPECT_EQ(Gems(), "500");
            id = PlayerSaveLoadService::CurrentPlayerId();
        }
        Damage(file);
        {
            GameTest game(first);
            game.Device().network = false;
            game.Start();
            game.Device().network = true;
            game.Play(10);
            EXPECT_EQ(PlayerSaveLoadService::CurrentPlayerId(), "") << "no guest takes over what belongs to an account";
        }
        GameTest game(first);
        ASSERT_TRUE(BeginAndWaitForView(game, "modal_login"));
        game.Back();
        ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_login"); }, 5)) << "it stays";
        game.Play(1);
        game.Tap("modal_login/loginGoogleBtn");
        game.Play(1);
        game.Find<engine::TextInput>("local_card/_input")->Set("marlo.example.org");
        TapWhenShown(game, "local_card/_yes");
        EXPECT_EQ(game.Find<engine::TextInput>("local_card/_input")->Get(), "marlo.example.org")
            << "he mends it, and need not type it anew";
        game.Find<engine::TextInput>("local_card/_input")->Set("marlo@example.org");
        TapWhenShown(game, "local_card/_yes");
        game.Play(1);
        if (game.IsShown("modal_pop_up_confirm"))
            TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");  // yes, go on as the account's player
        game.PlayUntil([&] { return game.IsShown("activity_data_conflict_select") || game.IsShown("screen_main_menu"); }, 10);
        if (game.IsShown("activity_data_conflict_select")) Choose(game, "localData");
        ASSERT_TRUE(game.PlayUntil([&] { return game.IsShown("screen_main_menu"); }, 20));
        EXPECT_EQ(Gems(), "500");
    }
}

TEST_F(Accounts, ASlipInTheListOfAccountsDoesNotCostTheList) {
    const ExpectError expected("is damaged");
    fs::create_directories(first.cloud);
    std::ofstream(first.cloud / "accounts.json") << R"({"accounts": {"marlo": {},}})";
    GameTest game(first);
    game.Start();
    EXPECT_FALSE(PlayerSaveLoadService::CurrentPlayerId().empty());
    std::string kept;
    std::getline(std::ifstream(first.cloud / "accounts.json.broken"), kept);
    EXPECT_EQ(kept, R"({"accounts": {"marlo": {},}})");
}

TEST_F(Accounts, AFullDiskDoesNotCostTheList) {
    const ExpectError expected("cannot be written");
    PlayOnFirstDevice();
    fs::create_symlink("/dev/full", first.cloud / "accounts.json.new");
    {
        GameTest guest(second);
        guest.Start();
    }
    ASSERT_FALSE(fs::is_symlink(first.cloud / "accounts.json"));
    GameTest game(first);
    game.Start();
    const outside::Account* account = outside::Outside::Get().signIn->Current();
    ASSERT_TRUE(account);
    EXPECT_TRUE(account->IsBound());
}

// The player has copied his files, and opens both games. The cloud has to tell them apart, or it would mix their saves.
TEST_F(Accounts, ACopyOfTheFilesIsAnotherDevice) {
    PlayOnFirstDevice();
    fs::copy(first.saves, second.saves, fs::copy_options::recursive);
    fs::copy_file(fs::path(first.saves) += ".device", fs::path(second.saves) += ".device");
    GameTest game(first);
    game.Start();
    const std::string id = outside::Outside::Get().signIn->DeviceId();
    GameTest copy(second);
    EXPECT_TRUE(StartAsksWhichCopy(copy));
    EXPECT_NE(outside::Outside::Get().signIn->DeviceId(), id);
}

// The game is killed after the sign-in, before its first record is in the cloud.
TEST_F(Accounts, ABindingThatWasCutShortIsFinishedAtTheNextStart) {
    std::string id;
    {
        GameTest game(first);
        game.Start();
        SetGems(500);
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        id = PlayerSaveLoadService::CurrentPlayerId();
        outside::Outside::Get()
            .signIn->Bind({outside::Provider::google, "google:marlo", "marlo@example.org", "Marlo"}, game.Game().Forever())
            .Forget();
        PlayerService::Of<PlayerAuthService>().SetIsSelectedConflictData(false);
        PlayerSaveLoadService::Slot("player_auth").SaveOffline();
        GetSaveStore().Flush();
        game.Play(0.1);
        game.Kill();
    }
    GameTest game(first);
    game.Start();
    EXPECT_TRUE(PlayerService::Of<PlayerAuthService>().IsSelectedConflictData());
    EXPECT_EQ(ReadFromCloud(game, "player_moneys", id), engine::ReadStatus::Found);
}

TEST_F(Accounts, ADeletedPlayerStaysDeleted) {
    std::string id;
    {
        GameTest game(first);
        game.Start();
        SetGems(500);
        Bind(game, "marlo@example.org");
        id = PlayerSaveLoadService::CurrentPlayerId();
        UIService::OpenModal(modal_account);
        game.Play(1);
        game.Find("modal_account/deleteAccountBtn")->SetActive(true);
        TapWhenShown(game, "modal_account/deleteAccountBtn");
        TapWhenShown(game, "modal_pop_up_warning/_buttonYes");
        TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");
        EXPECT_TRUE(game.Game().IsQuitting());
    }
    EXPECT_TRUE(fs::is_empty(first.saves));
    GameTest game(first);
    game.Start();
    EXPECT_NE(PlayerSaveLoadService::CurrentPlayerId(), id);
    EXPECT_EQ(ReadFromCloud(game, "player_auth", id), engine::ReadStatus::Absent);
}

TEST_F(Accounts, ANewNameCostsGemsAndIsPaidWhenItIsConfirmed) {
    GameTest game(first);
    game.Start();
    auto& account = PlayerService::Of<PlayerAuthService>();
    const struct {
        const char* name;
        int price;
        int code;  // the LogicCode with which the new name is refused
    } refused[] = {{"Ann", 0, 133}, {"    ", 0, 133}, {"\u3000 \u00a0\u2003", 0, 133}, {"Thirteen chars", 0, 133}, {"BadBoy", 0, 134},
        {"Marlo", 1000, 6}};
    int code = -1;
    const auto hear = [&code](ResultCode result) { code = result.LogicCode; };
    SetGems(999);
    for (const auto& c : refused) {
        account.OnRename(BigNumber(UnitType::normal, c.price), c.name, {"bad"}, hear);
        EXPECT_EQ(code, c.code) << c.name;
    }
    SetGems(1000);
    code = -1;
    account.OnRename(BigNumber(UnitType::normal, 1000), "<b>Marlo", {}, hear);
    game.Play(1);
    SetGems(10);  // the gems were spent while the question was open
    TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");
    EXPECT_EQ(code, 6);
    EXPECT_EQ(Gems(), "10");
    EXPECT_FALSE(account.IsRename());
    account.OnRename(BigNumber(), "Marlo", {}, hear);
    TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");
    EXPECT_EQ(code, 0);
    EXPECT_EQ(account.GetPlayerName(), "Marlo");
}

TEST_F(Accounts, AnotherLanguageCountsFromTheNextStart) {
    {
        GameTest game(first);
        game.Start();
        UIService::OpenModal(modal_select_language);
        game.Play(1);
        game.Tap("modal_select_language/_content[0]/btn");
        game.Play(1);
        EXPECT_FALSE(game.IsShown("modal_pop_up_confirm")) << "that is the language he has";
        game.Tap("modal_select_language/_content[1]/btn");
        TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");
        EXPECT_TRUE(game.Game().IsQuitting());
    }
    GameTest game(first);
    game.Start();
    EXPECT_EQ(LocalizeService::GetLocalizedString("language"), "Sprache");
}

TEST(AppleUtils, ANonceIsNewEachTimeAndOfPlainLetters) {
    const std::string one = FirebaseAppleUtils::GenerateRawNonce(), other = FirebaseAppleUtils::GenerateRawNonce();
    EXPECT_NE(one, other);
    EXPECT_EQ(one.size(), 32u);
    EXPECT_EQ((one + other).find_first_not_of("0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._"), std::string::npos);
}
