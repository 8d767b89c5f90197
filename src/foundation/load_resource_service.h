#pragma once
// Configuration tables and other assets by key, each loaded once and kept. A table's key is the full name of its type:
//
//   const auto* config = Singleton::Of<LoadResourceService>().LoadCsv<Player::HeroConfigData>();
//
// A table type may have `void Convert()`, called once after loading, to build its maps from its rows.
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/atlas.h"
#include "engine/puppet/puppet_data.h"
#include "engine/table.h"
#include "engine/task.h"
#include "foundation/log_helper.h"

// Fills a map with a table's rows by their key, for use in Convert. Two rows with the same key are an error in the log, and the first counts.
template <class Key, class Row, class Member>
void FillMap(engine::Dictionary<Key, Row>& map, const std::vector<Row>& rows, Member key) {
    const auto name = [](Key k) {
        if constexpr (std::is_enum_v<Key>) return engine::EnumName(k);
        else return k;
    };
    for (const Row& row : rows) {
        if (map.Contains(row.*key)) LogHelper::LogErrorFormat("[CSV] {0}: two rows for {1}", {Row::Describe().Name(), name(row.*key)});
        else map[row.*key] = row;
    }
}

class LoadResourceService {
public:
    LoadResourceService();
    ~LoadResourceService();

    // The table, or null when it is missing or wrong: the log says why.
    template <class T>
    const T* LoadCsv() {
        return static_cast<const T*>(LoadTable(Entry<T>()));
    }
    // The table, or an empty one when it is missing or wrong.
    template <class T>
    const T& LoadCsvOrEmpty() {
        static const T empty{};
        const T* table = LoadCsv<T>();
        return table ? *table : empty;
    }
    template <class T>
    engine::Task<const T*> LoadCsvAsync() {
        co_return LoadCsv<T>();
    }
    template <class T>
    engine::Task<> PreloadCsv() {
        LoadCsv<T>();
        co_return;
    }

    std::shared_ptr<const engine::PuppetData> LoadPuppet(std::string_view key);
    std::shared_ptr<const engine::PuppetData> LoadCharacterDataAsset(
        std::string_view characterName);  // loads character_spine_<characterName>
    std::shared_ptr<const engine::PuppetData> LoadPreviewHeroDataAsset(int heroId);
    std::shared_ptr<const engine::PuppetData> LoadPetDataAsset(int petId);

    // Adds a table to those that are loaded at the start of the game and read by the check of all assets. Called in the Register of each subsystem.
    template <class T>
    void AddTableToPreload() {
        _preloadTables.push_back(Entry<T>());
    }
    struct TableEntry {
        std::string_view key;
        void* (*make)();
        void (*free)(void*);
        bool (*load)(const std::filesystem::path& tables, void* table, std::vector<std::string>& errors);
    };
    const std::vector<TableEntry>& TablesToPreload() const { return _preloadTables; }
    const void* LoadTable(const TableEntry& entry);

private:
    template <class T>
    static TableEntry Entry() {
        return {engine::TypeName<T>(), []() -> void* { return new T(); }, [](void* t) { delete static_cast<T*>(t); },
            [](const std::filesystem::path& tables, void* table, std::vector<std::string>& errors) {
                if (!engine::LoadTable(tables, *static_cast<T*>(table), errors)) return false;
                if constexpr (requires(T& t) { t.Convert(); }) static_cast<T*>(table)->Convert();
                return true;
            }};
    }
    struct LoadedTable {
        void* table;
        void (*free)(void*);
    };
    std::map<std::string, LoadedTable, std::less<>> _tables;
    std::map<std::string, std::shared_ptr<const engine::PuppetData>, std::less<>> _puppets;
    std::vector<TableEntry> _preloadTables;
    std::set<std::string> _loggedErrors;  // each error in a table is logged only once
};
