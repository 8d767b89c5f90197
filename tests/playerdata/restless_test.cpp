// Plays at random: taps whatever can be tapped, once or twice, and places where nothing is, with two fingers; presses the back key at any
// moment, holds and drags, changes the window's shape, pauses, closes and kills the game, and turns the clock. Nothing may fail. From any
// page the back key must lead to the home screen, where no page is left open and the next tap works.
//
// SEEDS=100 plays a hundred random games, SEED=7 only the seventh, MINUTES=20 sets their length, SAVES=FOLDER begins with the saves in that folder.
// TELL=1 prints each random step, PICTURE=FILE saves a picture of the last screen.
#include <cstdlib>
#include <random>

#include "engine/draw/window.h"
#include "engine/input.h"
#include "engine/widgets.h"
#include "foundation/ui/ui_service.h"
#include "support/game_test.h"
#include "viewsheet/feature_views.h"

namespace {

using Kind = engine::InputEvent::Kind;

int NumberFromEnvironment(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

class RandomPlayer {
public:
    RandomPlayer(unsigned seed, bool isNew, std::vector<double> pace) : _dice(seed), _frameRates(std::move(pace)) {
        if (const char* saves = std::getenv("SAVES"))
            for (const char* part : {"saves", "cloud"})
                std::filesystem::copy(std::filesystem::path(saves) / part, _folder / part, std::filesystem::copy_options::recursive);
        Begin();
        if (!isNew && !std::getenv("SAVES"))
            for (const auto& play : SampleProgress::All()) play();
    }

    void Play(double seconds) {
        const bool isTold = std::getenv("TELL");
        for (double since = 0; since < seconds;) {
            const std::string did = DoSomething();
            if (isTold) std::printf("%7.2f  %s\n", _game->Game().UnscaledNow(), did.c_str());
            _lastSteps.push_back(did);
            if (_lastSteps.size() > 12) _lastSteps.erase(_lastSteps.begin());
            if (testing::Test::HasFailure()) break;
            const double pause = Chance(5) ? Roll(400) / 100.0 : Roll(40) / 100.0;
            _game->Play(pause);
            since += pause + 0.05;
            if (_game->Game().IsQuitting()) Restart("left the theatre", false);
        }
        if (testing::Test::HasFailure()) PrintLastSteps();
    }

    // Has to get back to the home screen by the back key alone. Exceptions are fights, which end by themselves, and the ring tower and the
    // seven days' login with their buttons.
    void GoHome() {
        for (const int finger : {0, 1}) _game->Touch(Kind::Up, {}, finger);
        bool wasFree = false;
        for (int i = 0; i < 80; ++i) {
            if (_game->IsShown("activity_sleep_mode")) _game->Drag("activity_sleep_mode/_sliderUnlock", {900, 0});
            _game->Play(1.5);
            // A gift of the day may still open by itself, so he looks twice.
            if (const bool isFree = IsMenuBarFree(); std::exchange(wasFree, isFree) && isFree) break;
            if (wasFree) continue;
            if (_game->GetSimulatedHand().Tap("activity_seven_day_login/_closeBtn").empty()) continue;
            if (_game->IsShown("modal_pop_up_warning") && !UIService::IsInMainMenu()) _game->Tap("modal_pop_up_warning/_buttonYes");
            else if (UIService::GetModalCountActive(UiConstant::Modals) > 0) _game->Back();
            else if (_game->IsShown("screen_dungeon_ring/quitDungeonBtn")) _game->Tap("screen_dungeon_ring/quitDungeonBtn");
            else if (_game->IsShown("screen_dungeon_ring/claimBtn")) _game->Tap("screen_dungeon_ring/claimBtn");
            else _game->Back();
        }
        EXPECT_TRUE(IsMenuBarFree()) << "the back key does not lead home";
        for (const char* layer : {UiConstant::Modals, UiConstant::ModalPreview}) {
            const Object& modals = ModalContainer::Find(layer)->Owner();
            EXPECT_TRUE(modals.Children().empty() && modals.interactable) << layer;
        }
        if (IsMenuBarFree()) {
            _game->Tap("menu_hero");
            _game->Play(1);
            EXPECT_TRUE(_game->IsShown("sheet_hero"));
        }
        if (testing::Test::HasFailure()) PrintLastSteps();
    }

    void SavePicture(const std::filesystem::path& file) { _game->SavePicture(file); }

private:
    int Roll(int sides) { return std::uniform_int_distribution(0, sides - 1)(_dice); }
    bool Chance(int percent) { return Roll(100) < percent; }

    // Whether the home screen is open and nothing lies over its menu bar.
    bool IsMenuBarFree() {
        const Object* menu = _game->Find("menu_hero");
        const engine::Touchable* front = menu ? _game->Game().GetInput().At(menu->WorldRect().Center()) : nullptr;
        return UIService::IsInMainMenu() && front && front->Owner().IsPartOf(*menu);
    }

    void Begin() {
        _game.emplace(GameTest::Options{.saves = _folder / "saves", .cloud = _folder / "cloud", .seed = _dice(), .pace = _frameRates});
        _game->Device().clock = _game->Device().clock + _clockAhead;
        _game->Start();
    }

    void Restart(const std::string& why, bool isKilled) {
        _clockAhead = _game->Device().clock - engine::SimulatedDevice().clock;
        if (isKilled) _game->Kill();
        else _game->Close();
        _game.reset();
        Begin();
        _lastSteps.push_back(why);
    }

    // Does one random thing, such as a tap, a drag or a restart of the game. Returns a few words that say what it was.
    std::string DoSomething() {
        const int what = Roll(1000);
        if (what < 100) return _game->Back(), "back";
        if (what < 112) {
            const double hours[] = {0.1, 1, 8, 24, 24 * 7, 24 * 30, -1, -24, -24 * 7};
            const double by = hours[Roll(std::size(hours))];
            _game->Device().clock = _game->Device().clock + engine::Duration::FromSeconds(by * 3600);
            return fmt::format("clock {:+}h", by);
        }
        if (what < 117) {
            _game->Device().clock = _game->Device().clock.Midnight() + engine::Duration::FromDays(1) - engine::Duration::FromSeconds(2);
            return "clock to midnight";
        }
        if (what < 122) {
            _game->Game().Pause(true);
            _game->Play(0.1);
            _game->Game().Pause(false);
            return "away and back";
        }
        if (what < 126) return Restart("killed", true), "killed";
        if (what < 134) {
            const float heights[] = {engine::LowestDesignHeight, 1920, engine::HighestDesignHeight};
            const float height = heights[Roll(std::size(heights))];
            _game->Game().SetScreen({engine::DesignWidth, height});
            return fmt::format("the window is {} high", height);
        }
        if (what < 160) {
            const int finger = Roll(2);
            _game->Touch(Kind::Down, {Roll(1080) * 1.f, Roll(1920) * 1.f}, finger);
            if (Chance(70)) _game->Touch(Kind::Up, {Roll(1080) * 1.f, Roll(1920) * 1.f}, finger);
            return "anywhere";
        }
        const auto reachable = _game->FindReachableWidgets();
        if (reachable.empty()) return "nothing to tap";
        const auto& [widget, name] = reachable[Roll(static_cast<int>(reachable.size()))];
        const engine::Vec2 at = widget->Owner().WorldRect().Center();
        if (what < 230) {
            const engine::Vec2 to = at + engine::Vec2(Roll(1200) - 600.f, Roll(1600) - 800.f);
            _game->Touch(Kind::Down, at);
            for (int i = 1; i <= 4; ++i) _game->Touch(Kind::Move, at + (to - at) * (i / 4.f)), _game->Play(1 / 60.);
            _game->Touch(Kind::Up, to);
            return "drag " + name;
        }
        if (what < 270) {
            _game->Touch(Kind::Down, at);
            _game->Play(1.5);
            _game->Touch(Kind::Up, at);
            return "hold " + name;
        }
        const int times = what < 500 ? 2 : 1;
        for (int i = 0; i < times; ++i) {
            _game->Touch(Kind::Down, at);
            if (Chance(50)) _game->Play(1 / 60.);
            _game->Touch(Kind::Up, at);
            if (Chance(50)) _game->Play(Roll(8) / 60.);
        }
        return (times == 2 ? "tap twice " : "tap ") + name;
    }

    void PrintLastSteps() {
        std::string text = "the last that he did:";
        for (const std::string& one : _lastSteps) text += "\n  " + one;
        std::printf("%s\n", text.c_str());
    }

    FreshFolder _folder;
    std::mt19937 _dice;
    const std::vector<double> _frameRates;
    engine::Duration _clockAhead;
    std::optional<GameTest> _game;
    std::vector<std::string> _lastSteps;
};

}  // namespace

// A test in which the player does things at random: whether he is new, how fast his machine is, and how often the test is repeated.
struct Evening {
    const char* name;
    bool isNew;                // whether the player is new; otherwise he has played for some months
    std::vector<double> pace;  // frames a second
    int seeds = 1;             // how many times it is played, each time with another random seed
};

static void PlayAtRandom(const Evening& evening) {
    const int only = NumberFromEnvironment("SEED", 0), seeds = NumberFromEnvironment("SEEDS", evening.seeds);
    for (int seed = only ? only : 1; seed <= (only ? only : seeds) && !testing::Test::HasFailure(); ++seed) {
        SCOPED_TRACE(fmt::format("SEED={}", seed));
        RandomPlayer hands(seed, evening.isNew, evening.pace);
        hands.Play(60.0 * NumberFromEnvironment("MINUTES", 3));
        if (!testing::Test::HasFailure()) hands.GoHome();
        if (const char* picture = std::getenv("PICTURE")) hands.SavePicture(picture);
    }
}

static const std::vector<double> kUnevenFrameRates{60, 12, 100, 25, 8, 60, 60};
static const auto NameOf = [](const auto& evening) { return std::string(evening.param.name); };

class RandomTaps : public testing::TestWithParam<Evening> {};
TEST_P(RandomTaps, BreakNothingAndFindHome) { PlayAtRandom(GetParam()); }
INSTANTIATE_TEST_SUITE_P(Everybody, RandomTaps,
    testing::Values(Evening{"OfANewcomer", true, {30}}, Evening{"OfAPlayerOfSomeMonths", false, kUnevenFrameRates}), NameOf);
INSTANTIATE_TEST_SUITE_P(SlowOnEveryMachine, RandomTaps,
    testing::Values(Evening{"OfANewcomerAt10", true, {10}, 5}, Evening{"OfANewcomerAt60", true, {60}, 5},
        Evening{"OfANewcomerAt144", true, {144}, 5}, Evening{"OfSomeMonthsAt10", false, {10}, 5},
        Evening{"OfSomeMonthsAt30", false, {30}, 5}, Evening{"OfSomeMonthsAt144", false, {144}, 5}),
    NameOf);
