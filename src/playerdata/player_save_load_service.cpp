#include "playerdata/player_save_load_service.h"

#include "foundation/preferences.h"
#include "foundation/singleton.h"
#include "outside/outside.h"

struct PlayerSaveLoadService::Data {
    std::vector<std::unique_ptr<SaveSlot>> slots;
};

PlayerSaveLoadService::PlayerSaveLoadService() : _data(std::make_unique<Data>()) {}
PlayerSaveLoadService::~PlayerSaveLoadService() = default;

static PlayerSaveLoadService& Hub() { return Singleton::Of<PlayerSaveLoadService>(); }

SaveSlot* PlayerSaveLoadService::FindSlot(std::string_view collectionName) {
    for (const auto& slot : Hub()._data->slots)
        if (slot->CollectionName() == collectionName) return slot.get();
    return nullptr;
}

SaveSlot& PlayerSaveLoadService::AddSlot(std::unique_ptr<SaveSlot> slot) { return *Hub()._data->slots.emplace_back(std::move(slot)); }

std::string PlayerSaveLoadService::CurrentPlayerId() {
    const outside::Account* account = outside::Outside::Get().signIn->Current();
    return account ? account->playerId : std::string();
}

void PlayerSaveLoadService::TrySaveData() {
    bool due = false;
    for (const auto& slot : _data->slots) due = due || slot->IsDeviceWriteDue();
    if (!due) return;
    for (const auto& slot : _data->slots) slot->SaveOfflineNow();
    SaveFiles().Commit();
}

void PlayerSaveLoadService::ForceSaveData() {
    for (const auto& slot : _data->slots) slot->ForceSaveData();
    SaveFiles().Commit();
}
