// Records in which every number is as bad as it can be, as a cheat, another program or a newer version of the game may leave them. The
// player starts and looks at every page: nothing may overflow, hang or end the game. What he owns then does not matter.
#include "economy/money_service.h"
#include "engine/log.h"
#include "foundation/preferences.h"
#include "support/every_page.h"
#include "uikit/turns.h"

namespace fs = std::filesystem;
using engine::Value;

namespace {

// Replaces all numbers and times of a record. Its texts and the length of its lists stay.
Value ReplaceNumbersAndTimes(const Value& value, int64_t number, DateTime time) {
    if (value.IsInt()) return number;
    if (value.IsNumber()) return static_cast<double>(number);
    if (value.IsTime()) return time;
    if (value.IsList()) {
        Value::List list;
        for (const Value& one : value.AsList()) list.push_back(ReplaceNumbersAndTimes(one, number, time));
        return list;
    }
    if (!value.IsMap()) return value;
    Value::Map map;
    for (const auto& [name, one] : value.AsMap()) map.emplace_back(name, ReplaceNumbersAndTimes(one, number, time));
    return map;
}

}  // namespace

TEST(SlowHostileRecords, EndNoGame) {
    if (!std::getenv("SLOW")) GTEST_SKIP();
    const FreshFolder folder;
    const GameTest::Options rich{.saves = folder / "rich", .cloud = folder / "cloud"};
    {
        GameTest game(rich);
        game.Start();
        for (const auto& play : SampleProgress::All()) play();
    }
    const engine::LogSink before = engine::SetLogSink({});  // keeps the expected errors out of the log
    int number = 0;
    for (const auto& [worst, time] : {std::pair<int64_t, int64_t>{INT32_MAX, INT64_MAX}, {INT32_MIN, INT64_MIN},
             {INT64_MAX, DateTime::kLast}, {INT64_MIN, 1}, {-1, 0}, {0, DateTime::kUnixEpoch}, {1'000'000, -1}}) {
        SCOPED_TRACE(worst);
        const GameTest::Options spoilt{.saves = folder / std::to_string(++number), .cloud = folder / ("cloud" + std::to_string(number))};
        fs::copy(rich.saves, spoilt.saves, fs::copy_options::recursive);
        fs::copy_file(fs::path(rich.saves) += ".device", fs::path(spoilt.saves) += ".device");
        fs::copy(rich.cloud, spoilt.cloud, fs::copy_options::recursive);
        {
            engine::SaveStore store(spoilt.saves);
            for (const auto& file : fs::directory_iterator(spoilt.saves)) {
                const std::string name = file.path().stem().string();
                Value record;
                if (file.path().extension() == ".json" && name != "preferences" && store.Read(name, record) == engine::ReadStatus::Found)
                    store.Put(name, ReplaceNumbersAndTimes(record, worst, {time}));
            }
        }
        GameTest game(spoilt);
        game.Start();
        game.Play(5);
        EXPECT_LT(PlayerService::Of<MoneyService>().GetMoney(MoneyType::gold).GetValueInDouble(), 1e120);
        Turns::Clear();
        OpenEveryPage(game, [](std::string_view) {});
        game.Device().clock = game.Device().clock + Duration::FromDays(1);
        game.Play(2);
    }
    engine::SetLogSink(before);
}
