#include "foundation/load_resource_service.h"

#include "engine/format.h"
#include "engine/log.h"
#include "foundation/singleton.h"

LoadResourceService::LoadResourceService() = default;

LoadResourceService::~LoadResourceService() {
    for (auto& [key, loaded] : _tables) loaded.free(loaded.table);
}

const void* LoadResourceService::LoadTable(const TableEntry& entry) {
    if (const auto it = _tables.find(entry.key); it != _tables.end()) return it->second.table;
    void* table = entry.make();
    std::vector<std::string> errors;
    if (!entry.load(engine::Game::Current().GetOptions().assets / "tables", table, errors)) {
        for (const auto& error : errors)
            if (_loggedErrors.insert(error).second) engine::LogError("{}", error);
        entry.free(table);
        return nullptr;  // a table with errors is not kept: the next call reads its file again
    }
    _tables.emplace(entry.key, LoadedTable{table, entry.free});
    return table;
}

std::shared_ptr<const engine::PuppetData> LoadResourceService::LoadPuppet(std::string_view key) {
    if (const auto it = _puppets.find(key); it != _puppets.end()) return it->second;
    const auto file = engine::Game::Current().GetOptions().assets / "puppets" / (std::string(key) + ".puppet");
    if (!std::filesystem::exists(file)) return nullptr;
    try {
        return _puppets[std::string(key)] = engine::PuppetData::Load(file);
    } catch (const std::exception& e) {
        engine::LogError("{}", e.what());
        return nullptr;
    }
}

std::shared_ptr<const engine::PuppetData> LoadResourceService::LoadCharacterDataAsset(std::string_view characterName) {
    return LoadPuppet(engine::Format("character_spine_{0}", {characterName}));
}
std::shared_ptr<const engine::PuppetData> LoadResourceService::LoadPreviewHeroDataAsset(int heroId) {
    return LoadPuppet(engine::Format("preview_hero_bp_{0}_SkeletonData", {heroId}));
}
std::shared_ptr<const engine::PuppetData> LoadResourceService::LoadPetDataAsset(int petId) {
    return LoadPuppet(engine::Format("spine_pet_{0}", {petId}));
}
