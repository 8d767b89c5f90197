// Under which names and numbers the players' games are saved: when one goes or changes, they lose what they own. saved_names.txt has those of
// the games that are out there. What is new is added with: cp build/saved_names.txt tests/playerdata/
#include <fstream>
#include <set>

#include "playerdata/player_collections.h"
#include "playerdata/player_save_load_service.h"
#include "playerdata/player_service.h"
#include "support/game_test.h"

// Gathers the names of all saved fields and enum values, such as "player_artifact/artifact_owned/#/level" and "ArtifactType.zeus = 12".
static void CollectSavedNames(const engine::Type& type, const std::string& place, std::set<std::string>& names) {
    using enum engine::Type::Kind;
    if (type.kind == Record) {
        for (const engine::Field& field : type.record().Fields())
            if (!field.notSaved) CollectSavedNames(field.type(), place + "/" + std::string(field.key), names);
        return;
    }
    if (type.kind == Map) CollectSavedNames(type.key(), place + "/key", names);
    if (type.kind == Map || type.kind == List) return CollectSavedNames(type.element(), place + "/#", names);
    if (type.kind == Enum)
        for (const auto& member : type.enumInfo().Members())
            names.insert(fmt::format("{}.{} = {}", type.enumInfo().Name(), member.name, member.value));
    names.insert(place);
}

TEST(SavedNames, StayAsTheyAre) {
    GameTest game({.lessons = true});
    game.Start();
    std::vector<std::string_view> collections(std::begin(kPlayerCollections), std::end(kPlayerCollections));
    for (const EventCollection& event : kEventCollections) collections.push_back(event.name);
    for (const std::string_view name : collections) PlayerSaveLoadService::Slot(name).Restore("{}");
    PlayerService::ReloadData().Forget();
    std::set<std::string> names;
    for (const std::string_view name : collections) {
        const engine::Type* const type = PlayerSaveLoadService::Slot(name).RecordType();
        if (type) CollectSavedNames(*type, std::string(name), names);
        else ADD_FAILURE() << "nobody has read " << name;
    }
    std::ofstream now(BINARY_DIR "/saved_names.txt");
    for (const std::string& name : names) now << name << "\n";
    std::ifstream known(SOURCE_DIR "/tests/playerdata/saved_names.txt");
    ASSERT_TRUE(known);
    for (std::string name; std::getline(known, name); names.erase(name))
        EXPECT_TRUE(names.contains(name)) << "players lose what is saved as " << name;
    for (const std::string& name : names) ADD_FAILURE() << name << " is new: cp " BINARY_DIR "/saved_names.txt tests/playerdata/";
}
