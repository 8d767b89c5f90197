// In saves from another device, the key of a map's entry may differ from the id inside the entry. The id inside counts.
#include "support/game_test.h"
#include "support/records.h"
#include "viewsheet/feature_views.h"

namespace fs = std::filesystem;
using engine::Value;

namespace {

// Whether the entries of a map have a field that repeats the key under which each of them stands.
bool HasKeyFields(const Value::Map& map) {
    if (map.size() < 2) return false;
    for (const auto& [field, first] : map.front().second.AsMap())
        if (std::ranges::all_of(map, [&name = field](const auto& entry) {
                const Value& own = entry.second[name];
                return own.IsText() ? own.AsText() == entry.first : own.IsInt() && std::to_string(own.AsInt()) == entry.first;
            }))
            return true;
    return false;
}

// Files each entry under the key of the one before it.
Value SwapKeys(const Value& value, const std::string& place, std::set<std::string>& changed) {
    if (!value.IsMap()) return value;
    Value::Map map;
    const Value::Map& old = value.AsMap();
    const bool isMoved = HasKeyFields(old);
    if (isMoved) changed.insert(place);
    for (size_t i = 0; i < old.size(); ++i)
        map.emplace_back(
            old[isMoved ? (i + old.size() - 1) % old.size() : i].first, SwapKeys(old[i].second, place + "/" + old[i].first, changed));
    return map;
}

}  // namespace

TEST(Records, AreReadByWhatTheirEntriesSay) {
    const FreshFolder folder;
    const GameTest::Options rich{.saves = folder / "rich", .cloud = folder / "cloud"};
    engine::DateTime now;
    {
        GameTest game(rich);
        game.Start();
        for (const auto& play : SampleProgress::All()) play();
        game.Close();
        now = game.Device().clock;
    }
    const GameTest::Options odd{.saves = folder / "odd", .cloud = folder / "odd_cloud"};
    fs::copy(rich.saves, odd.saves, fs::copy_options::recursive);
    fs::copy_file(fs::path(rich.saves) += ".device", fs::path(odd.saves) += ".device");
    fs::copy(rich.cloud, odd.cloud, fs::copy_options::recursive);
    std::set<std::string> changed;
    {
        engine::SaveStore store(odd.saves);
        for (const auto& file : fs::directory_iterator(odd.saves)) {
            const std::string name = file.path().stem().string();
            Value record;
            if (file.path().extension() == ".json" && name != "preferences" && store.Read(name, record) == engine::ReadStatus::Found)
                store.Put(name, SwapKeys(record, name, changed));
        }
    }
    EXPECT_GT(changed.size(), 15u);
    const auto read = [now](const GameTest::Options& options) {
        GameTest game(options);
        game.Device().clock = now;
        game.Start();
        return ReadRecords();
    };
    const auto expected = read(rich), is = read(odd);
    for (const auto& [place, value] : expected) {
        const auto found = is.find(place);
        EXPECT_EQ(found == is.end() ? "nothing" : found->second, value) << place;
    }
}
