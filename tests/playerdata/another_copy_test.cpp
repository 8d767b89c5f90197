// When the player switches to another save while the game runs, every service has to be as after a start with that save.
#include <regex>

#include "analytics/tracking_service.h"
#include "battle/gameplay_mode.h"
#include "dungeons/dungeon_service.h"
#include "economy/player_stats_service.h"
#include "foundation/preferences.h"
#include "playerdata/accounts.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "playerdata/setting_service.h"
#include "shop/wheel/roulette_service.h"
#include "social/rateus/rate_us_service.h"
#include "support/every_page.h"
#include "support/records.h"
#include "uikit/notification_service.h"
#include "uikit/turns.h"
#include "uikit/tutorial_service.h"

namespace {

// Replaces what changes with the time: countdowns, and percentages with two decimals.
std::string HideNumbersThatChangeWithTime(const std::string& text) {
    return std::regex_replace(text, std::regex("[0-9]+(:[0-9]{2})+|[0-9]+[.][0-9]{2}%"), "…");
}

// All that the pages of the game say, where red dots shine, and how strong the hero is.
std::map<std::string, std::string> ReadEverythingShown(GameTest& game) {
    game.Game().SetSpeed(0);  // stops the fight, so that it changes nothing on the pages
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gold, BigNumber(UnitType::C, 1));
    std::map<std::string, std::string> pages;
    OpenEveryPage(game, [&](std::string_view page) { pages[std::string(page)] = HideNumbersThatChangeWithTime(game.TextOf(page)); });
    for (const auto& dot : engine::EnumMembers<NotificationType>())
        pages["dot " + std::string(dot.name)] =
            EnumName(Singleton::Of<NotificationService>().CheckCanShowNotification(static_cast<NotificationType>(dot.value)));
    for (const auto& stat : engine::EnumMembers<StatType>())
        pages["stat " + std::string(stat.name)] =
            PlayerService::Of<PlayerStatsService>().GetPlayerStat(static_cast<StatType>(stat.value)).GetValueTextInNormal();
    return pages;
}

// Gives the player what somebody has after months of play, so that his records of all features have something in them.
void GiveMonthsOfProgress() {
    for (const auto& play : SampleProgress::All()) play();
    PlayerService::Of<DungeonService>().OnDungeonWin(GameplayMode::gold_dungeon);
    PlayerService::Of<RateUsService>().RateGame();
    PlayerService::Of<RouletteService>().SpinFree();
    PlayerService::Of<SettingService>().ChangeAutoSleep(false);
    PlayerService::Of<TrackingService>().IncreaseIAP();
    PlayerService::Of<TutorialService>().SetFirstTapBossFight();
}

}  // namespace

// On a second device the player chooses the cloud's copy of his game: once it has more progress than the device's copy, once less.
TEST_F(Accounts, AnotherCopyCountsAtOnceForEveryService) {
    std::map<std::string, std::string> ofRich;
    auto schedule = ServerAdminLoadService().EventTimes();  // the calendar belongs to all players, so it stays
    for (const bool isRich : {true, false}) {
        SCOPED_TRACE(isRich ? "a rich copy" : "a poor copy");
        const auto begin = [&](GameTest& game, bool rich) {
            Singleton::Of<ServerAdminLoadService>().EventTimes() = schedule;
            if (!isRich) game.Device().clock = game.Device().clock + Duration::FromHours(5);
            game.Start();
            if (rich) GiveMonthsOfProgress();
            schedule = Singleton::Of<ServerAdminLoadService>().EventTimes();
            Turns::Clear();  // no page that opens by itself may cover the account's page
            Bind(game, isRich ? "marlo@example.org" : "ann@example.org");
        };
        const auto place = [&](const char* name) {
            return GameTest::Options{.saves = folder / (std::string(name) + (isRich ? "1" : "2")), .cloud = folder / "cloud"};
        };
        {
            GameTest game(place("first"));
            begin(game, isRich);
        }
        GameTest game(place("second"));
        begin(game, !isRich);
        TapWhenShown(game, "modal_pop_up_confirm/_buttonYes");  // yes, go on as the account's player
        ASSERT_TRUE(game.IsShown("activity_data_conflict_select"));
        Choose(game, "cloudData");
        Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
        GetSaveStore().Flush();
        fs::create_directories(place("third").saves);
        for (const auto& file : fs::directory_iterator(place("second").saves))
            if (file.path().extension() == ".json")
                fs::copy_file(file, place("third").saves / file.path().filename());  // without the journal, which is being deleted now
        fs::copy_file(fs::path(place("second").saves) += ".device", fs::path(place("third").saves) += ".device");
        const fs::path cloud = folder / (isRich ? "cloud 1" : "cloud 2");  // a copy of the present cloud, since the game plays on below
        fs::copy(folder / "cloud", cloud, fs::copy_options::recursive);
        const auto chosen = ReadEverythingShown(game);
        auto records = ReadRecords();
        const engine::DateTime now = game.Device().clock;
        game.Kill();

        GameTest restarted({.saves = place("third").saves, .cloud = cloud});
        restarted.Device().clock = now - Duration::FromSeconds(10);
        Singleton::Of<ServerAdminLoadService>().EventTimes() = schedule;
        restarted.Start();
        const auto expected = ReadEverythingShown(restarted), expectedRecords = ReadRecords();
        EXPECT_GT(expected.size(), 10u);
        for (const auto& [page, text] : expected) EXPECT_EQ(chosen.at(page), text) << page;
        for (const auto& [place, value] : expectedRecords) EXPECT_EQ(records[place], value) << place;
        if (isRich) {
            ofRich = expectedRecords;
            continue;
        }
        // Both players have something of everything, and not the same: a service that forgets to look at the other copy is noticed.
        std::set<std::string> compared;
        for (const auto& [place, value] : ofRich)
            if (const auto other = expectedRecords.find(place);
                !place.ends_with("/_id") && (other == expectedRecords.end() || other->second != value))
                compared.insert(place.substr(0, place.find('/')));
        for (const std::string_view name : kPlayerCollections)
            EXPECT_TRUE(!PlayerSaveLoadService::Slot(name).hasService || compared.contains(std::string(name))) << name;
        for (const EventCollection& event : kEventCollections)
            EXPECT_TRUE(!PlayerSaveLoadService::Slot(event.name).hasService || compared.contains(std::string(event.name))) << event.name;
    }
}
