#pragma once
// The sockets for skills and pets. A thing can be in one socket only, and only in an open one. This class changes the sockets of the record
// and returns the changes. The calling service saves, and updates messages and red dots.
//
//   _sockets.SetUp({.count = 5, .firstFeature = FeatureType::pet_slot1, .notOwned = LogicCode::PET_NOT_OWNED_YET, ...}, _ladder,
//                  [this]() -> auto& { return GetRecord().PetSlots; }, &PlayerPetSlot::PetSlot, &PlayerPetSlot::PetId);
#include <map>

#include "heroes/collectible/collectible_ladder.h"
#include "uikit/feature_type.h"

// A socket whose content has changed.
struct SocketChange {
    int slot = 0;
    int before = CollectibleConstant::NONE, now = CollectibleConstant::NONE;  // ids of the thing before and after; NONE for an empty socket
};

struct SocketResult : ResultCode {
    std::vector<SocketChange> changes;
    SocketResult(enum ::LogicCode code) : ResultCode(code) {}
    explicit SocketResult(std::vector<SocketChange> happened) : changes(std::move(happened)) {}
};

// The sockets for skills or for pets: how many there are, and what opens them.
struct SocketKind {
    int count = 0;                                           // the number of sockets; the first is 1
    FeatureType firstFeature{};                              // the feature that opens socket 1; the next ones open the other sockets
    LogicCode notOwned{}, alreadyEquipped{}, notUnlocked{};  // why a thing is not equipped
};

// The sockets for one kind of things: what is in them, which are open, and how things are put in and taken out.
class CollectibleSockets {
public:
    // `slots` returns the sockets of the current record. Each has its number and the id of the thing in it.
    template <class Slots, class Slot>
    void SetUp(SocketKind kind, const CollectibleLadder& owned, Slots slots, int32_t Slot::*number, int32_t Slot::*id) {
        _kind = kind;
        _ownedThings = &owned;
        _idInSlot = [slots, id](int slot) -> int32_t* {
            Slot* found = slots().Find(slot);
            return found ? &(found->*id) : nullptr;
        };
        _repairSockets = [slots, number, id, count = kind.count] {
            if (static_cast<int>(slots().size()) == count) return;
            slots().clear();
            for (int slot = 1; slot <= count; ++slot) slots()[slot].*number = slot, slots()[slot].*id = CollectibleConstant::NONE;
        };
        RepairSockets();
    }
    void RepairSockets() { _repairSockets(); }  // run for each new record: replaces the sockets by empty ones if their number is wrong

    int Count() const { return _kind.count; }
    FeatureType GetFeature(int slot) const;  // the feature that opens the socket; none for an invalid number
    bool IsOpen(int slot) const;
    int GetIdInSlot(int slot) const;  // the id of the thing; NONE when the socket is empty
    int GetSlotOf(int id) const;      // the socket that holds the thing; NONE when no socket does
    bool IsEquipped(int id) const { return GetSlotOf(id) != CollectibleConstant::NONE; }
    bool IsAnyEquipped() const;
    std::map<int, int> GetSlots() const;  // the id of the thing in each socket

    SocketResult Equip(int id, int slot);  // replaces the thing that was in the socket
    SocketResult QuickEquip(int id);       // puts the thing into the first open, empty socket; FAILED when there is none
    SocketResult UnEquip(int id);
    SocketResult EquipHighest();  // fills the open sockets with the highest owned ids; an unchanged socket is not among the changes

private:
    ResultCode CheckEquip(int id) const;
    void Put(int slot, int id, std::vector<SocketChange>& changes);

    SocketKind _kind;
    const CollectibleLadder* _ownedThings = nullptr;
    std::function<int32_t*(int slot)> _idInSlot;  // finds the field of the player's record with the id of the thing in a socket
    std::function<void()> _repairSockets;         // replaces the record's sockets by empty ones if their number is wrong
};
