// Plays for up to a week at a hundred times the speed and opens pages at random, so that days, weeks and seasons end while any page may be open.
#include <deque>

#include "app/hand.h"
#include "battle/gameplay_mode_controller.h"
#include "campaign/campaign_service.h"
#include "dungeons/dungeon_service.h"
#include "engine/widgets.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/localize_service.h"
#include "home/sleep/sleep_mode_manager.h"
#include "playerdata/player_collections.h"
#include "support/every_page.h"
#include "uikit/countdown.h"
#include "uikit/notification_observer.h"
#include "uikit/turns.h"
#include "uikit/tutorial_dialog.h"

namespace {

using engine::Button, engine::Object;

constexpr double kStep = 25;  // seconds of the clock in one step; the fight goes on for a quarter of a second

// How long the player has played before the test begins: a day, a week or a month.
enum class Player { Day1, Day7, Day30 };

struct Journey {  // when a player begins, and what happens to his device and its clock meanwhile
    const char* name;
    int64_t from;           // Unix seconds: the evening on which the player begins
    int hoursOfFlight = 0;  // hours by which the device's clock is put forward half way through the test; below 0: back
    int daysInDrawer = 0;   // days for which the device sleeps with a page open
};
// The dates, clock changes and absences that are tried out.
constexpr Journey kJourneys[] = {
    {"from Sunday to Monday", 1'768'158'000},           // 2026-01-11 19:00 UTC
    {"into a new year", 1'798'736'400},                 // 2026-12-31 17:00 UTC
    {"over the end of a season", 1'769'886'000},        // 2026-01-31 19:00 UTC
    {"over a leap day", 1'835'377'200},                 // 2028-02-28 19:00 UTC
    {"into summer time", 1'774'724'400, 1},             // 2026-03-28 19:00 UTC
    {"into winter time", 1'792'868'400, -1},            // 2026-10-24 19:00 UTC
    {"from Tokyo to Los Angeles", 1'780'340'400, -16},  // 2026-06-01 19:00 UTC
    {"a month away", 1'771'614'000, 0, 30},             // 2026-02-20 19:00 UTC
};
constexpr double kMinSimulatedDays = 0.6;  // how long each journey is played at least, by the device's clock

// Makes the saves of a player who has played for so many days, on the morning of the given day. The environment variable PLAYERS may
// name a folder with saves of real players to use instead: day_1, day_7, day_30.
const GameTest::Options& PrepareSaves(const FreshFolder& folder, GameTest::Options& options, Player player, DateTime morning) {
    if (const char* players = std::getenv("PLAYERS")) {
        const char* day = player == Player::Day1 ? "day_1" : player == Player::Day7 ? "day_7" : "day_30";
        std::filesystem::copy(std::filesystem::path(players) / day, folder.path,
            std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
        return options;
    }
    GameTest game(options);
    game.Device().clock = morning - Duration::FromHours(10);
    game.Start();
    if (player == Player::Day30)
        for (const auto& play : SampleProgress::All()) play();
    if (player != Player::Day1) PlayerService::Of<CampaignService>().CheatState(player == Player::Day7 ? 20305 : 40605);
    game.Close();
    return options;
}

// Plays the game for some simulated days: enters dungeons, presses random buttons, watches ads and stays away for a while.
class WeekPlayer {
public:
    WeekPlayer(uint64_t seed, Player player, const Journey& journey)
        : _options{.saves = _folder / "saves", .cloud = _folder / "cloud", .seed = seed, .lessons = seed / 24 % 2 == 1},
          _game(PrepareSaves(_folder, _options, player, DateTime::FromUnixSeconds(journey.from))),
          _hand(_game.Game(), [this](double seconds) { _game.Step(seconds); }),
          _random(seed),
          _journey(journey) {
        _game.Device().clock = DateTime::FromUnixSeconds(journey.from);
        _game.Start();
        Sub(this, MessageId::watch_ads_succeed, [this](const Message&) { _recordsBeforeAdReward = ReadRecords(); });
    }

    void Run(double moreDays) {
        const Duration whole = Duration::FromSeconds((kMinSimulatedDays + moreDays) * 86'400);
        _end = _game.Device().clock + whole;
        while (_game.Device().clock < _end && _hasNotFailed) {
            // Half way through the test the device's clock changes by hoursOfFlight, all at once.
            const bool isHalf = _end - _game.Device().clock < Duration{whole.ticks / 2} && !std::exchange(_isFirstHalfOver, true);
            if (isHalf) _game.Device().clock = _game.Device().clock + Duration::FromHours(_journey.hoursOfFlight);
            if (_random.Chance(0.5f)) MoveClockToEvening();
            EnterDungeonOrPressSomething();
            if (isHalf && _journey.daysInDrawer > 0) StayAway(_journey.daysInDrawer);
            const double chance = _random.Range(0.f, 1.f);
            PassTime(chance < 0.7 ? _random.Range(1, 40) : chance < 0.95 ? _random.Range(40, 400) : _random.Range(400, 1200));
            if (_hasNotFailed) GoHome();
        }
    }

private:
    static GameplayModeController& Modes() { return Singleton::Of<GameplayModeController>(); }
    static ActivityContainer& Activities() { return *ActivityContainer::TryFind(UiConstant::Activities); }
    static int CountOpenPages() {
        return UIService::GetModalCountActive(UiConstant::Modals) + UIService::GetModalCountActive(UiConstant::ModalPreview) +
               Activities().Count();
    }
    static bool IsInCampaign() { return !Modes().currentModeActive || Modes().currentModeActive->gameplayMode == GameplayMode::campaign; }
    // Whether the main menu is in front, with no page, dialog or side menu above it.
    bool IsHome() {
        return IsInCampaign() && UIService::IsInMainMenu() && CountOpenPages() == 0 && !TutorialHelper::IsDialogShown() &&
               !SingleBehaviour::Of<SleepModeManager>().IsSleeping() && !_game.IsShown("activity_expand_setting/expandSettingContainer");
    }
    void Note(std::string what) {
        if (std::getenv("TELL")) std::cout << engine::Format("{0:dd.MM. HH:mm} ", {_game.Device().clock}) + what << std::endl;
        if (_notes.size() >= 60) _notes.pop_front();
        _notes.push_back(engine::Format("{0:dd.MM. HH:mm} ", {_game.Device().clock}) + what);
    }
    void Fail(const std::string& what) {
        std::string story;
        for (const std::string& line : _notes) story += "\n  " + line;
        ADD_FAILURE() << what << story;
        _hasNotFailed = false;
    }

    std::string OpenPageNames() const {
        std::string all;
        for (const char* layer : {UiConstant::Modals, UiConstant::ModalPreview})
            for (const Object* child : ModalContainer::Find(layer)->Owner().Children())
                if (child->ActiveSelf() && !child->TemplateKey().empty()) all += child->TemplateKey() + " ";
        for (const std::string& key : Activities().Keys()) all += key + " ";
        return all;
    }

    // The buttons that can be pressed now, without those that close the game, change the account or belong to developers.
    std::vector<Button*> Buttons() {
        std::vector<Button*> all;
        _game.Game().Interface().GetAllBelow(all, false);
        std::erase_if(all, [this](const Button* button) {
            std::string path;
            for (const Object* o = &button->Owner(); o; o = o->Parent()) path += o->Name() + " " + o->TemplateKey() + " ";
            for (const char* never :
                {"cheat", "Cheat", "settingBtn", "sheet_setting", "account", "language", "sleep", "local_ad", "conflict"})
                if (path.find(never) != path.npos) return true;
            return !button->onClick || !button->interactable || !_hand.WhyCannotTouch(button->Owner()).empty();
        });
        return all;
    }
    static std::vector<NotificationType> FindDots(Object& button) {
        std::vector<NotificationObserver*> dots;
        button.GetAllBelow(dots, false);
        std::vector<NotificationType> shining;
        for (const NotificationObserver* dot : dots)
            if (dot->notificationObject->IsActive()) shining.push_back(dot->notificationType);
        return shining;
    }
    // Presses a random button of those that can be touched now. False if there is none.
    bool PressSomething() {
        const auto buttons = Buttons();
        if (buttons.empty()) return false;
        Button* button = _random.Pick(buttons);
        std::string path;
        for (const Object* o = &button->Owner(); o && path.size() < 90; o = o->Parent())
            path = (o->Name().empty() ? o->TemplateKey() : o->Name()) + "/" + path;
        Note("presses " + path);
        const auto shining = FindDots(button->Owner());
        const std::string before = shining.empty() ? "" : ReadRecords();
        const int pages = CountOpenPages();
        button->Click();
        _game.Play(0.5);
        if (!shining.empty() && CountOpenPages() > pages && ReadRecords() == before)
            for (const NotificationType dot : shining)
                if (Singleton::Of<NotificationService>().CheckCanShowNotification(dot) == ShowNotificationType::none)
                    Fail(fmt::format("the dot of {} led to {}where nothing waits", EnumName(dot), OpenPageNames()));
        return true;
    }

    void EnterDungeonOrPressSomething() {
        if (_random.Chance(0.35f)) {
            static constexpr GameplayMode kModes[] = {GameplayMode::gold_dungeon, GameplayMode::gem_dungeon, GameplayMode::relic_dungeon,
                GameplayMode::trait_dungeon, GameplayMode::ring_dungeon};
            const GameplayMode mode = kModes[_random.Range(0, static_cast<int>(std::size(kModes)))];
            auto& dungeons = PlayerService::Of<DungeonService>();
            const bool isRing = mode == GameplayMode::ring_dungeon;
            if ((isRing ? dungeons.OnEnterRingDungeon(0, false) : dungeons.EnterDungeon(mode)).IsSuccess()) {
                if (isRing) Modes().OpenGameplayMode(mode);
                Note("enters " + std::string(EnumName(mode)));
                return _game.Play(1);
            }
        }
        for (int taps = _random.Range(1, 5); taps > 0 && !_game.Game().IsQuitting(); --taps) {
            PressSomething();
            WatchAd();
        }
    }

    // Whether the field of a record with this name only counts watched ads or saves, or notes the time of a save.
    static bool IsAdOrTimeCounter(std::string_view name) {
        return name.find("watch") != name.npos || name == "ad_count" || name == "time_play_by_ad" ||
               name == "shop_refresh_item_number_ad" || name == "last_save_time" || name == "save_count";
    }
    // Appends all values of a record to `all`, but for those that only count ads and time.
    static void Write(const engine::Value& value, std::string& all) {
        if (!value.IsMap() && !value.IsList()) all += engine::WriteJson(value);
        for (const engine::Value& one : value.AsList()) Write(one, all);
        for (const auto& [name, one] : value.AsMap())
            if (!IsAdOrTimeCounter(name)) Write(one, all += name);
    }
    static std::string ReadRecords() {
        std::string all;
        const auto add = [&all](std::string_view collection) {
            engine::Value record;
            engine::ParseJson(PlayerSaveLoadService::Slot(collection).Dump(), record);
            Write(record, all);
        };
        for (const std::string_view collection : kPlayerCollections) add(collection);
        for (const EventCollection& event : kEventCollections) add(event.name);
        return all;
    }

    // If an ad is on the screen, watches it to the end. Its reward has to come, also if the day has changed meanwhile.
    void WatchAd() {
        if (!_game.IsShown("local_ad")) return;
        Note("watches an ad");
        Step(), Step();
        _game.Play(0.1);
        Button* take = _game.Find<Button>("local_ad/_take");
        if (!take || !take->Owner().IsActive()) return;
        _recordsBeforeAdReward.clear();
        take->Click();
        for (int frame = 0; frame < 10 && _recordsBeforeAdReward.empty(); ++frame) _game.Play(0.01);
        if (_recordsBeforeAdReward == ReadRecords()) Fail("an ad paid nothing");
        _game.Play(0.2);
    }

    void Step() {
        const bool wasInFight = Modes().IsFightingForPrize();
        const int pages = CountOpenPages();
        _game.Step(kStep);
        if (wasInFight && Modes().IsFightingForPrize() && pages == 0 && CountOpenPages() > 0) Fail(OpenPageNames() + "breaks into a fight");
    }

    void PassTime(int steps) {
        Note(fmt::format("waits for {} steps at {}", steps, OpenPageNames()));
        for (; steps > 0 && _hasNotFailed && !_game.Game().IsQuitting(); --steps) {
            Step();
            if (steps % 4 == 0) CheckPagesOfEndedEvents(), CheckRedDots(), CheckObjectCounts(_game.Game().Interface());
        }
    }

    // Turns the clock to shortly before midnight, so that the day ends on whatever page is open.
    void MoveClockToEvening() {
        engine::DateTime& clock = _game.Device().clock;
        const DateTime midnight = clock.Midnight() + Duration::FromDays(1);
        if (midnight - clock > Duration::FromHours(1)) clock = midnight - Duration::FromSeconds(_random.Range(20, 1200));
    }

    void StayAway(int days) {
        Note(fmt::format("is away for {} days", days));
        _game.Device().clock = _game.Device().clock + Duration::FromDays(days);
        _end = _end + Duration::FromDays(days);
        PassTime(4);
    }

    // Fails if the page of an event that is over, or a countdown at 00:00, stays on the screen for longer than a moment.
    void CheckPagesOfEndedEvents() {
        std::set<std::string> ended;
        for (const EventService::Event& event : EventService::Events()) {
            const std::string page(std::visit([](auto type) { return EnumName(type); }, event.page));
            const bool isOver = event.type == EventType::event_angry_giant ? PlayerService::Of<EventAngryGiantService>().IsSeasonOver()
                                                                           : !event.service().IsOpen();
            if (isOver && _game.IsShown(page)) ended.insert(page + " is over");
        }
        std::vector<TimeRemainUI*> countdowns;
        _game.Game().Interface().GetAllBelow(countdowns, false);
        for (const TimeRemainUI* countdown : countdowns)
            if (countdown->_timeRemain && countdown->_timeRemain->Owner().IsActive() && countdown->_timeRemain->Get().ends_with(" 00:00"))
                ended.insert("a countdown rests in " + OpenPageNames() + countdown->Owner().Name());
        FailIfFaultPersists(ended, _endedEventPages);
    }

    void CheckRedDots() {
        std::set<std::string> lies;
        std::vector<NotificationObserver*> dots;
        _game.Game().Interface().GetAllBelow(dots, false);
        for (NotificationObserver* dot : dots) {
            const ShowNotificationType is = Singleton::Of<NotificationService>().CheckCanShowNotification(dot->notificationType);
            if (dot->notificationObject->ActiveSelf() != (is != ShowNotificationType::none))
                lies.insert(fmt::format("the dot of {} says the opposite of {}", EnumName(dot->notificationType), EnumName(is)));
        }
        FailIfFaultPersists(lies, _wrongDots);
    }

    // Fails if objects pile up: each has to be used again or destroyed.
    void CheckObjectCounts(const Object& from) {
        if (from.Children().size() > 300) Fail(fmt::format("{} lie in {}{}", from.Children().size(), from.Name(), from.TemplateKey()));
        for (const Object* child : from.Children()) CheckObjectCounts(*child);
    }

    // Fails if a fault is found by three checks in a row. `now`: the faults of this check; `before`: for how many checks each has lasted.
    void FailIfFaultPersists(const std::set<std::string>& now, std::map<std::string, int>& before) {
        std::map<std::string, int> counts;
        for (const std::string& what : now)
            if ((counts[what] = before[what] + 1) > 2) Fail(what);
        before = std::move(counts);
    }

    // Leaves the ring tower by one of its buttons, and confirms it. False if there is none to press.
    bool LeaveRingTower() {
        for (const std::string way :
            {"screen_dungeon_ring/quitDungeonBtn", "screen_dungeon_ring/runAwayBtn", "screen_dungeon_ring/claimBtn"}) {
            if (!_game.IsShown(way) || !_hand.WhyCannotTouch(way).empty()) continue;
            Note("leaves by " + way);
            _game.Tap(way);
            _game.Play(0.7);
            if (_game.IsShown("modal_pop_up_warning/_buttonYes")) _game.Tap("modal_pop_up_warning/_buttonYes");
            return true;
        }
        return false;
    }

    // Goes back to the home screen with the back key, and where that does nothing by pressing buttons.
    void GoHome() {
        for (int tries = 0; tries < 60 && !_game.Game().IsQuitting(); ++tries) {
            if (SingleBehaviour::Of<SleepModeManager>().IsSleeping()) UIService::CloseSleepMode();
            _game.Play(0.3);
            if (IsHome()) return;
            WatchAd();
            if (CountOpenPages() == 0 && LeaveRingTower()) continue;
            const std::string before = OpenPageNames();
            if (tries % 3 != 2) _game.Back(), _game.Play(0.7);
            if (OpenPageNames() == before) PressSomething();
        }
        if (!_game.Game().IsQuitting()) Fail("no way out of " + OpenPageNames());
    }

    FreshFolder _folder;
    GameTest::Options _options;
    std::string _recordsBeforeAdReward;  // all saved records as text, from the moment at which the last ad ended
    GameTest _game;
    SimulatedHand _hand;
    engine::Random _random;
    const Journey& _journey;                              // when the player begins, and what happens to the device and its clock meanwhile
    DateTime _end;                                        // the device's time at which the run ends
    bool _isFirstHalfOver = false, _hasNotFailed = true;  // _isFirstHalfOver: half of the simulated days are over
    std::deque<std::string> _notes;                       // the last things that the player did, printed when a check fails
    std::map<std::string, int> _endedEventPages, _wrongDots;  // faults on the screen, and for how many checks each has lasted
};

// Lets a player play for some days with each seed from `first` on; `end` is the first that is not played.
void RunForEachSeed(uint64_t first, uint64_t end) {
    for (uint64_t seed = first; seed < end; ++seed) {
        const Journey& journey = kJourneys[seed % std::size(kJourneys)];
        SCOPED_TRACE(fmt::format("seed {}", seed));
        std::cout << "seed " << seed << ": " << journey.name << std::endl;
        WeekPlayer(seed, static_cast<Player>(seed % 3), journey).Run(static_cast<double>(seed / std::size(kJourneys) % 8));
    }
}

}  // namespace

constexpr uint64_t kQuickRuns = 24;  // how many seeds the test Weeks plays; SlowWeeks goes on behind them
TEST(Weeks, EndOnEveryPage) { RunForEachSeed(0, kQuickRuns); }

// Runs only if the environment variable SLOW is set: with SLOW=460, it plays 24 seeds from 460 on.
TEST(SlowWeeks, EndOnEveryPage) {
    const char* slow = std::getenv("SLOW");
    if (!slow) GTEST_SKIP();
    const uint64_t first = std::max<uint64_t>(kQuickRuns, std::strtoull(slow, nullptr, 10));
    RunForEachSeed(first, first + 24);
}
