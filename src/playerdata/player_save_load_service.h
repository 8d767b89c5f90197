#pragma once
// All saved collections of the player together: loads them, writes those that changed in one pass, asks which copy counts when
// device and cloud differ, and deletes them.
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/result_code.h"
#include "playerdata/save_load_service.h"

class PlayerSaveLoadService {
public:
    PlayerSaveLoadService();
    ~PlayerSaveLoadService();

    // The slot of a collection, made on first use. The names and their order stand in player_collections.h.
    template <class T>
    static SaveLoadService<T>& Slot(std::string_view collectionName) {
        SaveSlot* slot = FindSlot(collectionName);
        if (!slot) slot = &AddSlot(std::make_unique<SaveLoadService<T>>(std::string(collectionName)));
        return static_cast<SaveLoadService<T>&>(*slot);
    }
    static std::string CurrentPlayerId();  // empty before sign-in

    // On each tick while saving is switched on: writes what changed.
    void TrySaveData();
    void ForceSaveData();

private:
    static SaveSlot* FindSlot(std::string_view collectionName);
    static SaveSlot& AddSlot(std::unique_ptr<SaveSlot> slot);
    struct Data;
    std::unique_ptr<Data> _data;
};
