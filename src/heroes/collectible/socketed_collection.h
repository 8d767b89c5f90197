#pragma once
// Shared by the services of skills and pets, which the player owns, raises and puts into sockets. Changes the record by the rules of
// CollectibleLadder and CollectibleSockets, then saves it, updates the hero's bonuses and publishes the changes.
//
//   class PetService final : public PlayerServiceOf<PlayerPetCollection>, public SocketedCollection { ... };
#include "economy/effect_service.h"
#include "heroes/collectible/collectible_sockets.h"
#include "uikit/notification_service.h"

class SocketedCollection {
public:
    // ---- reading the state
    const CollectibleLadder& Ladder() const { return _ladder; }  // the levels and copies of the player's things
    const CollectibleSockets& Sockets() const { return _sockets; }
    CollectibleState GetState(int id) const { return _ladder.GetState(id); }
    bool CanEnhanceAll() const { return _ladder.CanEnhanceAll(); }  // whether anything at all can be raised or fused
    const EffectList& GetTotalOwnedEffect() const { return _ownedEffects; }
    Stats GetTotalOwnedEffectByStats() const;                         // the lasting bonuses of all owned things, added up for each stat
    Stats GetSingleOwnedEffectByStats(int id, int level = -1) const;  // the lasting bonus of one thing; -1: at its present level

    // ---- changing the state
    void OnEarn(int id, int number);  // gives the player so many copies of the thing
    void EnhanceOne(int id);          // raises the thing by one level, or shows the player why that is impossible
    EnhanceAllResult EnhanceAll();    // raises and fuses all things as far as their copies allow
    ResultCodeWithReward FuseCopies(int id);
    ResultCode Equip(int id, int slot);
    ResultCode TryQuickEquip(int id);  // puts the thing into the first socket that is open and free
    void UnEquip(int id) { SaveAndPublish(_sockets.UnEquip(id)); }
    void QuickEquip();  // puts the highest owned ids into all open sockets

protected:
    ~SocketedCollection() = default;
    // The messages and red dots that tell others of a change, and the kind of thing that the collection holds.
    struct Signals {
        ResourceType type{};
        MessageId newOwned{}, enhanced{}, fused{};  // messages; newOwned carries the id
        // Red dots: for things that can be enhanced, and for socket 1 while it can be filled. Socket 2 has the next enum member, and so on.
        NotificationType canEnhance{}, firstSlotRedDot{};
        bool recordsQuickEquip = false;  // whether QuickEquip records for play tests what it has equipped
    };
    // Called once by the derived class: which messages and red dots tell of changes to its things.
    void SetSignals(const Signals& signals) { _signals = signals; }
    void OnNewRecord();  // brings sockets, bonuses and red dots up to date after the record has been replaced
    virtual std::vector<EffectData> GetOwnedEffect(int id, int level) const = 0;
    virtual void Save() = 0;
    virtual void PublishSocketChange(const SocketChange& change) = 0;

    CollectibleLadder _ladder;  // the levels and copies of the player's things
    CollectibleSockets _sockets;

private:
    void Rebuild();  // lists the bonuses of all owned things anew
    static NotificationType RedDotOf(NotificationType firstSlotRedDot, int slot) {
        return static_cast<NotificationType>(static_cast<int>(firstSlotRedDot) + slot - 1);
    }
    void RegisterRedDots();                     // sets the conditions under which the red dots are shown
    void UpdateSocketDots();                    // shows or hides the red dot of each socket
    bool CanFillSlot(int slot) const;           // whether the socket is open and empty, and an owned thing could be put there
    void OnEnhancedOrFused(MessageId message);  // saves the change, publishes the message and updates the red dots
    ResultCode SaveAndPublish(const SocketResult& result);
    ResultCode SavePlayersChoice(const SocketResult& result);  // saves and publishes the change, and records it for play tests
    void TrackEquippedItem(int id, int slot) const;            // records an equipped thing for play tests
    Signals _signals;                                          // the messages and red dots of this collection
    EffectList _ownedEffects;                                  // the bonuses of all owned things, equipped or not
};
