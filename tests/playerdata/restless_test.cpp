// Somebody with restless hands plays a player of some months: he taps whatever can be tapped, some of it twice, presses the back key in
// the middle of things, holds and drags, leaves the game and comes back, moves his clock, and is killed now and then. Nothing may fail,
// nothing may hold him: from wherever he is, the back key leads home, and there the next tap is answered.
//
// SEEDS=100 plays a hundred such evenings, SEED=7 the seventh alone, MINUTES=20 longer ones, SAVES=FOLDER begins with the player there.
// TELL=1 prints all that he does, PICTURE=FILE draws where it ended. SPOILT=5 makes five of a hundred numbers in his records nonsense
// first; then only a crash or a game that hangs counts.
#include <cstdlib>
#include <random>

#include "economy/money_service.h"
#include "engine/input.h"
#include "engine/widgets.h"
#include "foundation/ui/ui_service.h"
#include "support/game_test.h"
#include "uikit/turns.h"
#include "viewsheet/feature_views.h"

namespace {

using Kind = engine::InputEvent::Kind;

int Asked(const char* name, int otherwise) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : otherwise;
}

class Restless {
public:
    explicit Restless(unsigned seed) : _dice(seed) {
        if (const char* saves = std::getenv("SAVES"))
            for (const char* part : {"saves", "cloud"})
                std::filesystem::copy(std::filesystem::path(saves) / part, _folder / part, std::filesystem::copy_options::recursive);
        Begin();
        if (!std::getenv("SAVES"))
            for (const auto& play : AfterMonths::All()) play();
        if (const int percent = Asked("SPOILT", 0)) {
            Restart("spoilt", false, [&] { SpoilRecords(percent); });
        }
    }

    void Play(double seconds) {
        const bool isTold = std::getenv("TELL");
        for (double since = 0; since < seconds;) {
            const std::string did = DoSomething();
            if (isTold) std::printf("%7.2f  %s\n", _game->Game().UnscaledNow(), did.c_str());
            _last.push_back(did);
            if (_last.size() > 12) _last.erase(_last.begin());
            if (testing::Test::HasFailure() && !std::getenv("SPOILT")) break;
            const double pause = Chance(5) ? Roll(400) / 100.0 : Roll(40) / 100.0;
            _game->Play(pause);
            since += pause + 0.05;
            if (_game->Game().IsQuitting()) Restart("left the theatre", false);
        }
        if (testing::Test::HasFailure() && !std::getenv("SPOILT")) Tell();
    }

    // The back key closes whatever is open. A fight ends by itself, and only a button ends a climb.
    void GoHome() {
        for (int i = 0; i < 80; ++i) {
            if (_game->IsShown("activity_sleep_mode")) _game->Drag("activity_sleep_mode/_sliderUnlock", {900, 0});
            _game->Play(1.5);
            if (IsFree()) break;
            if (_game->IsShown("modal_pop_up_warning") && !UIService::IsInMainMenu()) _game->Tap("modal_pop_up_warning/_buttonYes");
            else if (UIService::GetModalCountActive(UiConstant::Modals) > 0) _game->Back();
            else if (_game->IsShown("screen_dungeon_ring/quitDungeonBtn")) _game->Tap("screen_dungeon_ring/quitDungeonBtn");
            else if (_game->IsShown("screen_dungeon_ring/claimBtn")) _game->Tap("screen_dungeon_ring/claimBtn");
            else _game->Back();
        }
        EXPECT_TRUE(IsFree()) << "the back key does not lead home";
        if (IsFree()) {
            _game->Tap("menu_skill");
            _game->Play(1);
            EXPECT_TRUE(_game->IsShown("sheet_skill"));
        }
        if (testing::Test::HasFailure() && !std::getenv("SPOILT")) Tell();
    }

    void Draw(const std::filesystem::path& file) { _game->Picture(file); }

private:
    int Roll(int sides) { return std::uniform_int_distribution(0, sides - 1)(_dice); }
    bool Chance(int percent) { return Roll(100) < percent; }

    // Nothing lies over the bar.
    bool IsFree() {
        const Object* menu = _game->Find("menu_skill");
        const engine::Touchable* front = menu ? _game->Game().GetInput().At(menu->WorldRect().Center()) : nullptr;
        return UIService::IsInMainMenu() && front && front->Owner().IsBelow(*menu);
    }

    void Begin() {
        _game.emplace(GameTest::Options{.saves = _folder / "saves", .cloud = _folder / "cloud", .seed = _dice()});
        _game->Device().clock = _game->Device().clock + _ahead;
        _game->Start();
    }

    void SpoilRecords(int percent) {
        engine::SaveStore store(_folder / "saves");
        for (const auto& file : std::filesystem::directory_iterator(_folder / "saves")) {
            const std::string name = file.path().stem().string();
            engine::Value record;
            if (file.path().extension() == ".json" && name != "preferences" && store.Read(name, record) == engine::ReadStatus::Found)
                store.Put(name, Spoil(record, percent));
        }
    }
    engine::Value Spoil(const engine::Value& value, int percent) {
        constexpr int64_t kNonsense[] = {0, -1, 1, 7, 99, 1000, 1'000'000, INT32_MAX, INT32_MIN};
        if (value.IsList()) {
            engine::Value::List list;
            for (const engine::Value& one : value.AsList()) list.push_back(Spoil(one, percent));
            return list;
        }
        if (value.IsMap()) {
            engine::Value::Map map;
            for (const auto& [name, one] : value.AsMap()) map.emplace_back(name, Spoil(one, percent));
            return map;
        }
        const int64_t nonsense = kNonsense[Roll(std::size(kNonsense))];
        if (!Chance(percent)) return value;
        if (value.IsInt()) return nonsense;
        if (value.IsNumber()) return static_cast<double>(nonsense);
        if (value.IsTime()) return DateTime{nonsense};
        return value;
    }

    void Restart(const std::string& why, bool isKilled, const std::function<void()>& meanwhile = [] {}) {
        _ahead = _game->Device().clock - engine::PaperDevice().clock;
        if (isKilled) _game->Kill();
        else _game->Close();
        _game.reset();
        meanwhile();
        Begin();
        _last.push_back(why);
    }

    std::string DoSomething() {
        const int what = Roll(1000);
        if (what < 100) return _game->Back(), "back";
        if (what < 112) {
            const double hours[] = {0.1, 1, 8, 24, 24 * 7, 24 * 30, -1, -24, -24 * 7};
            const double by = hours[Roll(std::size(hours))];
            _game->Device().clock = _game->Device().clock + Duration::FromSeconds(by * 3600);
            return fmt::format("clock {:+}h", by);
        }
        if (what < 117) {  // a minute before midnight
            const Duration day = Duration::FromDays(1);
            _game->Device().clock = _game->Device().clock.Midnight() + day - Duration::FromSeconds(2);
            return "clock to midnight";
        }
        if (what < 122) {
            _game->Game().Pause(true);
            _game->Play(0.1);
            _game->Game().Pause(false);
            return "away and back";
        }
        if (what < 126) return Restart("killed", true), "killed";
        const auto [widget, name] = PickOne();
        if (!widget) return "nothing to tap";
        const engine::Vec2 at = widget->Owner().WorldRect().Center();
        if (what < 200) {
            const engine::Vec2 to = at + engine::Vec2(Roll(1200) - 600.f, Roll(1600) - 800.f);
            _game->Touch(Kind::Down, at);
            for (int i = 1; i <= 4; ++i) _game->Touch(Kind::Move, at + (to - at) * (i / 4.f)), _game->Play(1 / 60.);
            _game->Touch(Kind::Up, to);
            return "drag " + name;
        }
        if (what < 240) {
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

    std::pair<engine::Touchable*, std::string> PickOne() {
        std::vector<engine::Touchable*> all, near;
        _game->Game().Interface().GetAllBelow(all, false);
        for (engine::Touchable* one : all)
            if (one->Owner().IsActive() && _game->Game().GetInput().At(one->Owner().WorldRect().Center()) == one) near.push_back(one);
        if (near.empty()) return {};
        engine::Touchable* one = near[Roll(static_cast<int>(near.size()))];
        std::string name;
        for (engine::Object* o = &one->Owner(); o; o = o->Parent()) {
            const std::string part(o->Name().empty() ? o->TemplateKey() : o->Name());
            if (!part.empty() && part != "interface" && part != "navigator") name = name.empty() ? part : part + "/" + name;
        }
        return {one, name};
    }

    void Tell() {
        std::string text = "the last that he did:";
        for (const std::string& one : _last) text += "\n  " + one;
        std::printf("%s\n", text.c_str());
    }

    FreshFolder _folder;
    std::mt19937 _dice;
    engine::Duration _ahead;
    std::optional<GameTest> _game;
    std::vector<std::string> _last;
};

}  // namespace

TEST(RestlessHands, BreakNothingAndFindHome) {
    const int only = Asked("SEED", 0), seeds = Asked("SEEDS", 2);
    for (int seed = only ? only : 1; seed <= (only ? only : seeds) && !HasFailure(); ++seed) {
        SCOPED_TRACE(fmt::format("SEED={}", seed));
        Restless hands(seed);
        hands.Play(60.0 * Asked("MINUTES", 3));
        if (!HasFailure() || std::getenv("SPOILT")) hands.GoHome();
        if (const char* picture = std::getenv("PICTURE")) hands.Draw(picture);
        if (HasFailure()) std::printf("SEED=%d\n", seed);
    }
}
