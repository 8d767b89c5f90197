// Measures the records of a player of one year: how long saving them delays a frame, how long until they are on the disk, and how long a
// start takes.
#include <benchmark/benchmark.h>

#include <chrono>

#include "app/hand.h"
#include "app/session.h"
#include "foundation/preferences.h"
#include "foundation/singleton.h"
#include "playerdata/player_collections.h"
#include "playerdata/player_save_load_service.h"
#include "support/fresh_folder.h"
#include "support/game_test.h"
#include "viewsheet/feature_views.h"

namespace {

// One of many entries in a record that is made up to measure how long saving takes.
struct Item {
    int32_t Kind = 0, Level = 0, Number = 0;
    int64_t Id = 0;
    double Value = 0;
    bool IsLocked = false;
    DateTime Found;
    DESCRIBE(Item, (Kind, Key("kind")), (Level, Key("level")), (Number, Key("number")), (Id, Key("id")), (Value, Key("value")),
        (IsLocked, Key("is_locked")), (Found, Key("found")))
};
// A record with made-up contents, about as long as those of a player of one year.
struct YearOldRecord : BasePlayerComponent {
    engine::Dictionary<int32_t, Item> Items;
    std::vector<int32_t> Seen;
    DESCRIBE(YearOldRecord, (Items, Key("items")), (Seen, Key("seen")))
};

// The names of all of the player's records.
std::vector<std::string> Names() {
    std::vector<std::string> names;
    for (const auto name : kPlayerCollections) names.emplace_back(name);
    for (const auto& event : kEventCollections) names.emplace_back(event.name);
    return names;
}

// Marks all of the player's records as changed, and makes them on the first call: each with 60 items, about twice what the fullest records
// hold on average after a year.
void ChangeAll(std::vector<std::shared_ptr<YearOldRecord>>& records) {
    const auto names = Names();
    if (records.empty())
        for (size_t i = 0; i < names.size(); ++i) {
            auto record = std::make_shared<YearOldRecord>();
            for (int32_t k = 0; k < 60; ++k) {
                record->Items[k] = {
                    k, k * 7, k * 13, 1'000'000'000LL * k, k * 1.37, k % 3 == 0, DateTime::FromUnixSeconds(1'767'225'600 + k)};
                record->Seen.push_back(k);
            }
            records.push_back(std::move(record));
        }
    for (size_t i = 0; i < names.size(); ++i) PlayerSaveLoadService::Slot<YearOldRecord>(names[i]).SaveData(records[i]);
}

// Measures the saving of all records: what the frame waits for or, with `untilOnDisk`, the time until the disk has them.
void SaveAll(benchmark::State& state, bool untilOnDisk) {
    const FreshFolder folder;
    engine::Game game({.assets = SOURCE_DIR "/assets", .saves = folder / "saves", .cloud = folder / "cloud"});
    std::vector<std::shared_ptr<YearOldRecord>> records;
    for (auto _ : state) {
        state.PauseTiming();
        GetSaveStore().Flush();
        ChangeAll(records);
        state.ResumeTiming();
        for (const auto& name : Names()) PlayerSaveLoadService::Slot(name).SaveOffline();
        GetSaveStore().Commit();
        if (untilOnDisk) GetSaveStore().Flush();
    }
}

// From the launch to the first tap that is answered, for a new player and for one of many months.
void ColdStart(benchmark::State& state) {
    const FreshFolder folder;
    AppOptions options;
    options.offscreen = true;
    options.assets = SOURCE_DIR "/assets";
    options.art = BINARY_DIR "/art";
    options.saves = folder / "saves";
    options.cloud = folder / "cloud";
    options.withoutLessonsBecause = "the first tap on the menu is waited for";
    if (state.range(0)) {
        GameTest::Options months;
        months.saves = options.saves;
        months.cloud = options.cloud;
        GameTest before(months);
        before.Start();
        for (const auto& play : SampleProgress::All()) play();
    }
    int pictures = 0;
    for (auto _ : state) {
        Session session(options);
        const SimulatedHand hand(session.Game(), [&session](double seconds) { session.Step(seconds); });
        using Clock = std::chrono::steady_clock;
        pictures = 0;
        Clock::time_point painted, last = Clock::now();
        while (!hand.WhyCannotTouch("screen_main_menu/menu_hero").empty()) {  // steps and paints in real time, as a window does
            const Clock::time_point now = Clock::now();
            session.Step(std::chrono::duration<double>(now - std::exchange(last, now)).count());
            if (Clock::now() - painted < std::chrono::milliseconds(30)) continue;
            session.Paint();
            painted = Clock::now();
            ++pictures;
        }
        state.counters["seconds"] = session.Game().UnscaledNow();
        state.counters["frames"] = static_cast<double>(session.Game().FrameNumber());
    }
    state.counters["pictures"] = pictures;
}

}  // namespace

BENCHMARK_CAPTURE(SaveAll, what_the_frame_waits_for, false)->Unit(benchmark::kMillisecond)->Iterations(20);
BENCHMARK_CAPTURE(SaveAll, until_it_is_on_the_disk, true)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(20);
BENCHMARK(ColdStart)->ArgName("months")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->Iterations(5);
