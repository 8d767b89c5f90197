#include "analytics/analytics.h"

#include <sys/resource.h>

#include <csignal>
#include <fstream>
#include <map>

#include "analytics/attribution.h"
#include "analytics/tool_tracking_service.h"
#include "economy/money_service.h"
#include "foundation/preferences.h"
#include "support/expect_error.h"
#include "support/fresh_folder.h"
#include "support/game_test.h"
#include "support/record_events.h"
#include "uikit/cheat_object.h"

namespace {

struct Listener : outside::EventLog {
    std::vector<std::string> loggedEvents;
    std::map<std::string, std::string> player;  // the user properties that were set, by name
    void Log(std::string_view event, const Parameters&) override {
        if (event == "broken") throw std::runtime_error("the log is full");
        loggedEvents.emplace_back(event);
    }
    void SetUserProperty(std::string_view name, const engine::Value& value) override { player[std::string(name)] = value.AsText(); }
};

Listener& Listen() {
    auto listener = std::make_unique<Listener>();
    Listener& ears = *listener;
    outside::Outside::Get().events = std::move(listener);
    return ears;
}

}  // namespace

TEST(Analytics, TellsWhoPlaysBeforeItTellsWhatHappened) {
    const ExpectError expected("the log is full");
    GameTest game;
    game.Start();
    Listener& ears = Listen();
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gold, BigNumber(UnitType::normal, 234.5));
    Analytics::Log("tower", {{"floor", 3}});
    EXPECT_EQ(ears.loggedEvents, std::vector<std::string>{"tower"});
    EXPECT_EQ(ears.player["remaining_coin"], "234.50");
    PlayerService::SetCheatMode(true);
    PlayerService::Of<MoneyService>().SetMoney(MoneyType::gold, BigNumber(UnitType::normal, 1));
    Analytics::Log("tower");
    EXPECT_EQ(ears.loggedEvents.size(), 1u);
    EXPECT_EQ(ears.player["remaining_coin"], "234.50") << "a developer's game describes nobody";
    PlayerService::SetCheatMode(false);
    EXPECT_NO_THROW(Analytics::Log("broken"));
}

TEST(Analytics, ANewPlayerIsToldOfOnceTheAdvertisersCanHear) {
    struct FakeAttribution : outside::Attribution {
        std::vector<std::string> loggedEvents;
        void Start(Settings settings, outside::AttributionListener* listener) override {
            loggedEvents.push_back("started with " + settings.devKey);
            listener->onConversionDataFail("no answer");
        }
        void WriteLog(std::string_view text) override { loggedEvents.emplace_back(text); }
        std::string DeviceId() override { return "d"; }
        void Log(std::string_view event, const outside::EventLog::Parameters&) override { loggedEvents.emplace_back(event); }
    };
    GameTest game;
    auto listener = std::make_unique<FakeAttribution>();
    const auto& loggedEvents = listener->loggedEvents;
    outside::Outside::Get().attribution = std::move(listener);
    auto& attribution = Singleton::Of<AppsFlyerService>();
    attribution.CallFirstOpenAfterInit();
    EXPECT_TRUE(loggedEvents.empty());
    attribution.Initialize({.devKey = "a key"}, engine::Object::Make("listener", &game.Game().Interface())->Add<AppsFlyerListener>());
    EXPECT_EQ(loggedEvents, (std::vector<std::string>{"started with a key", "onConversionDataFail no answer", "af_first_open"}));
}

TEST(PlayTest, WritesDownWhatHappenedWithItsTime) {
    const FreshFolder folder;
    GameTest game({.saves = folder / "saves"});
    ToolTrackingService::StartSession();
    ToolTrackingService::TrackingHeroUpdate(1, 20);
    ToolTrackingService::EndSession();
    EXPECT_TRUE(ToolTrackingService::Events().empty());
    const auto notes = [&] {
        std::filesystem::create_directories(folder / "saves");
        std::vector<std::filesystem::path> found;
        for (const auto& entry : std::filesystem::directory_iterator(folder / "saves"))
            if (entry.path().filename().string().starts_with("1_")) found.push_back(entry.path());
        return found;
    };
    EXPECT_TRUE(notes().empty()) << "only developers leave notes";

    PlayerService::SetCheatMode(true);
    ToolTrackingService::StartSession();
    game.Play(2);
    for (const int level : {19, 20, 21}) ToolTrackingService::TrackingHeroUpdate(101, level);
    for (int i = 0; i < 2; ++i) ToolTrackingService::TrackQuestComplete(7, "Raise attack");
    ToolTrackingService::EndSession();
    EXPECT_EQ(DevicePreferences().GetInt("session_id"), 1);
    ASSERT_EQ(notes().size(), 1u);
    std::string text;
    std::getline(std::ifstream(notes()[0]), text);
    engine::Value all;
    ASSERT_TRUE(engine::ParseJson(text, all));
    std::vector<std::string> names;
    for (const engine::Value& event : all.AsList()) names.push_back(event["EventName"].AsText());
    EXPECT_EQ(names, (std::vector<std::string>{"session_start", "hero_upgrade", "quest_complete", "session_end"}));
    EXPECT_NE(text.find(R"({"EventName":"session_start","Params":{"session_count":1,"timestamp":0}})"), text.npos) << text;
    EXPECT_NEAR(all.AsList()[1]["Params"]["timestamp"].AsDouble(), 2, 0.1);
    ToolTrackingService::StartSession();
    EXPECT_EQ(ToolTrackingService::Events().at(0).Params["session_count"].AsInt(), 2);
}

TEST(CheatObject, IsThereForDevelopersOnly) {
    GameTest game;
    engine::Object* page = engine::Object::Make("page", &game.Game().Interface());
    engine::Object* target = engine::Object::Make("target", page);
    engine::Object* button = engine::Object::Make("button", page);
    button->Add<CheatObject>()->targets = {engine::Ref<engine::Object>(target)};
    for (const bool on : {false, true, false}) {
        if (PlayerService::IsCheating() != on) PlayerService::ChangeCheatStatus();
        game.Play(0.1);
        EXPECT_EQ(button->ActiveSelf(), on);
        if (on) EXPECT_TRUE(target->ActiveSelf());
    }
    EXPECT_FALSE(target->ActiveSelf());
}

TEST(Analytics, GoesOnWhenAFullDiskHasRoomAgain) {
    GameTest game;
    game.Start();
    ASSERT_TRUE(GetSaveStore().Flush());
    const auto log = game.Game().GetOptions().cloud / "events.log";
    const auto full = std::signal(SIGXFSZ, SIG_IGN);
    rlimit before{};
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit most{std::filesystem::file_size(log), before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &most);
    Analytics::Log("lost", {});
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, full);
    Analytics::Log("kept", {});
    std::ifstream in(log);
    const std::string text((std::istreambuf_iterator<char>(in)), {});
    EXPECT_EQ(text.find("lost"), text.npos);
    EXPECT_NE(text.find("kept"), text.npos);
}

// Asks tools/events the three questions that docs/operating.md lists, about the log of a real game.
TEST(ToolsEvents, AnswerWhatTheManualPromises) {
    const FreshFolder folder;
    GameTest game({.cloud = folder / "lampfolk/cloud"});
    game.Start();
    const auto fight = [](const char* type, int stage, int win) {
        Analytics::Log(
            "battle_end", {{"battle_type", type}, {"stage_id", stage}, {"win", win}, {"play_time", 60}, {"hero_used", "[101,102]"}});
    };
    for (const int win : {0, 0, 1, 2}) fight("CAMPAIGN", 10203, win);
    fight("CAMPAIGN", 10204, 0);
    auto& money = PlayerService::Of<MoneyService>();
    money.AddMoney(MoneyType::gem, BigNumber(UnitType::A, 9));
    money.SubMoney(MoneyType::gem, BigNumber(UnitType::A, 1.5), SpendSource::gacha_pet);
    money.SubMoney(MoneyType::gem, BigNumber(UnitType::normal, 700), SpendSource::gacha_item);
    money.SubMoney(MoneyType::gold, BigNumber(UnitType::normal, 5), SpendSource::gacha_item);
    game.Device().clock = game.Device().clock + Duration::FromSeconds(1260);
    game.Play(2);
    fight("GEM DUNGEON", 1, 0);

    const auto answer = [&](const std::string& question) {
        const std::string command = "XDG_DATA_HOME=" + folder.path.string() + " " SOURCE_DIR "/tools/events " + question;
        std::string text;
        FILE* out = popen(command.c_str(), "r");
        for (int letter; out && (letter = std::fgetc(out)) != EOF;) text += static_cast<char>(letter);
        EXPECT_EQ(pclose(out), 0) << command;
        return text;
    };
    EXPECT_EQ(answer("lost"), "     2 of 4 fights lost at stage 10203\n     1 of 1 fights lost at stage 10204\n");
    EXPECT_EQ(answer("gems"), "      1500  gacha_pet\n       700  gacha_item\n");
    EXPECT_EQ(answer("dungeon " + (folder / "lampfolk/cloud/events.log").string()).substr(0, 17),
        "    20 minutes  " + PlayerSaveLoadService::CurrentPlayerId().substr(0, 1));
}
