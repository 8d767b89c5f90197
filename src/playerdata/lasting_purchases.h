#pragma once
// When the player chooses between two saved games, what he has paid for in the other one is copied into the chosen one. A feature that sells
// something lasting gives the function that copies it in its Register; the function returns whether anything was missing in the chosen record:
//
//   KeepLastingPurchase("player_miner", &PlayerMinerCollection::IsPurchasedSpecialPack);
#include <algorithm>

#include "playerdata/player_save_load_service.h"

// Each function reads the saved game that the player has not chosen, before the chosen one replaces it. It returns a function that is called
// afterwards and copies the purchases into the chosen one.
struct LastingPurchaseCopiers : std::vector<std::function<std::function<void()>(bool selectLocal)>> {};

// Registers `keep`, which runs when the player has chosen between two saved games: it copies the
// purchases from the other game's record into the chosen one's, and returns whether the chosen one lacked any.
template <class Record>
void KeepLastingPurchase(const char* collection, std::function<bool(Record& chosen, Record& other)> keep) {
    Singleton::Of<LastingPurchaseCopiers>().push_back([collection, keep = std::move(keep)](bool selectLocal) -> std::function<void()> {
        const auto other = PlayerSaveLoadService::Slot<Record>(collection).SnapshotFrom(!selectLocal);
        return [collection, keep, other] {
            auto chosen = PlayerSaveLoadService::Slot<Record>(collection).SnapshotFromDevice();
            if (!other || chosen == other) return;
            if (!chosen) chosen = std::make_shared<Record>();
            if (!keep(*chosen, *other)) return;
            PlayerSaveLoadService::Slot<Record>(collection).SaveData(chosen);
            PlayerSaveLoadService::Slot(collection).SaveOffline();
        };
    });
}

// Adds to `chosen` the items that only `other` has, and returns the added items.
template <class T>
std::vector<T> AddMissing(std::vector<T>& chosen, const std::vector<T>& other) {
    std::vector<T> missing;
    for (const T& one : other)
        if (std::ranges::find(chosen, one) == chosen.end()) missing.push_back(one), chosen.push_back(one);
    return missing;
}

template <class Record>
void KeepLastingPurchase(const char* collection, bool Record::*isBought) {
    KeepLastingPurchase<Record>(
        collection, [isBought](Record& chosen, Record& other) { return other.*isBought && !std::exchange(chosen.*isBought, true); });
}
