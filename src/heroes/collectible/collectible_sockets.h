#pragma once
// The rules of the sockets in which skills and pets sit: nobody sits in two, and nobody in one that is closed. They change the
// sockets of the record and return which ones have changed. Saving, messages and red dots stay with the service that asked.
//
//   _sockets.SetUp({.count = 5, .firstFeature = FeatureType::pet_slot1, .notOwned = LogicCode::PET_NOT_OWNED_YET, ...}, _ladder,
//                  [this]() -> auto& { return GetRecord().PetSlots; }, &PlayerPetSlot::PetSlot, &PlayerPetSlot::PetId);
#include <map>

#include "heroes/collectible/collectible_ladder.h"
#include "uikit/feature_type.h"

// A socket whose content has changed.
struct SocketChange {
    int slot = 0;
    int before = CollectibleConstant::NONE, now = CollectibleConstant::NONE;  // who sat there, and who does: -1 for nobody
};

struct SocketResult : ResultCode {
    std::vector<SocketChange> changes;
    SocketResult(enum ::LogicCode code) : ResultCode(code) {}
    explicit SocketResult(std::vector<SocketChange> happened) : changes(std::move(happened)) {}
};

struct SocketKind {
    int count = 0;               // they are numbered from 1
    FeatureType firstFeature{};  // opens the first; the others follow it
    LogicCode notOwned{}, alreadyEquipped{}, notUnlocked{};
};

class CollectibleSockets {
public:
    // `slots` gives the sockets of the present record, each with its number and the id of who sits there.
    template <class Slots, class Slot>
    void SetUp(SocketKind kind, const CollectibleLadder& owned, Slots slots, int32_t Slot::*number, int32_t Slot::*id) {
        _kind = kind;
        _owned = &owned;
        _seat = [slots, id](int slot) -> int32_t* {
            Slot* found = slots().Find(slot);
            return found ? &(found->*id) : nullptr;
        };
        _renew = [slots, number, id, count = kind.count] {
            if (static_cast<int>(slots().size()) == count) return;
            slots().clear();
            for (int slot = 1; slot <= count; ++slot) slots()[slot].*number = slot, slots()[slot].*id = CollectibleConstant::NONE;
        };
        Renew();
    }
    void Renew() { _renew(); }  // for each new record: one with too few or too many sockets gets empty ones

    int Count() const { return _kind.count; }
    FeatureType GetFeature(int slot) const;  // what opens it; none for a number that is no socket's
    bool IsOpen(int slot) const;
    int GetInSlot(int slot) const;  // -1: nobody
    int GetSlotOf(int id) const;    // -1: in none
    bool IsEquipped(int id) const { return GetSlotOf(id) != CollectibleConstant::NONE; }
    bool IsAnyEquipped() const;
    std::map<int, int> GetSlots() const;  // who sits where

    SocketResult Equip(int id, int slot);  // who sat there leaves
    SocketResult QuickEquip(int id);       // into the first that is open and free; FAILED when there is none
    SocketResult UnEquip(int id);
    SocketResult EquipHighest();  // fills the open sockets with the highest owned ids; an unchanged socket is not among the changes

private:
    ResultCode CheckEquip(int id) const;
    void Put(int slot, int id, std::vector<SocketChange>& changes);

    SocketKind _kind;
    const CollectibleLadder* _owned = nullptr;
    std::function<int32_t*(int slot)> _seat;
    std::function<void()> _renew;
};
