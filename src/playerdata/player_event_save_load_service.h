#pragma once
// Finds the records of the live events by the kind of event. They are saved and deleted together with all other records, and the player's
// choice between the copies of device and cloud holds for them, too.
#include "playerdata/player_collections.h"
#include "playerdata/player_save_load_service.h"

struct PlayerEventSaveLoadService {
    // The record of that kind of event; null while none is saved, and for a kind that saves nothing.
    template <class T>
    static std::shared_ptr<T> GetSnapshot(EventType eventType) {
        SaveSlot* slot = Find(eventType);
        return slot ? SaveLoadService<T>(*slot).GetSnapshot() : nullptr;
    }
    template <class T>
    static void SaveData(EventType eventType, std::shared_ptr<T> data) {
        if (SaveSlot* slot = Find(eventType)) SaveLoadService<T>(*slot).SaveData(std::move(data));
    }
    // Saves all collections, not only this event's: what has changed together must reach the disk together.
    static void ForceSave(EventType eventType, bool ignoreIsCheating) {
        if (Find(eventType)) Singleton::Of<PlayerSaveLoadService>().ForceSaveAll(ignoreIsCheating);
    }

private:
    static SaveSlot* Find(EventType eventType) {
        for (const EventCollection& event : kEventCollections)
            if (event.eventType == eventType) return &PlayerSaveLoadService::Slot(event.name);
        return nullptr;
    }
};
