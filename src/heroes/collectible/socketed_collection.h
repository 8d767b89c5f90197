#pragma once
// What a service does that keeps things which are owned, raised and put into sockets: skills and pets. It changes the record by the
// rules of the ladder and the sockets, then saves, renews what every owned thing gives to the hero, and tells everybody.
//
//   class PetService final : public PlayerServiceOf<PlayerPetCollection>, public SocketedCollection { ... };
#include "economy/effect_service.h"
#include "heroes/collectible/collectible_sockets.h"
#include "uikit/notification_service.h"

class SocketedCollection {
public:
    // ---- what is there
    const CollectibleLadder& Owned() const { return _ladder; }
    const CollectibleSockets& Sockets() const { return _sockets; }
    CollectibleState GetState(int id) const { return _ladder.GetState(id); }
    bool CanEnhanceAll() const { return _ladder.CanEnhanceAll(); }
    const EffectList& GetTotalOwnedEffect() const { return _ownedEffects; }
    Stats GetTotalOwnedEffectByStats() const;
    Stats GetSingleOwnedEffectByStats(int id, int level = -1) const;  // at its own level, unless another is asked for

    // ---- what happens to them
    void OnEarn(int id, int number);
    void EnhanceOne(int id);  // shows the player a message when it is impossible
    EnhanceAllResult EnhanceAll();
    ResultCodeWithReward FuseOne(int id);
    ResultCode Equip(int id, int slot);
    ResultCode TryQuickEquip(int id);  // into the first socket that is open and free
    void UnEquip(int id) { Settle(_sockets.UnEquip(id)); }
    void QuickEquip();  // the best ones, into all sockets that are open

protected:
    ~SocketedCollection() = default;
    struct Signals {
        ResourceType type{};
        MessageId newOwned{}, enhanced{}, fused{};   // messages; newOwned carries the id
        NotificationType canEnhance{}, firstSlot{};  // red dots
        bool notesBest = false;                      // whether QuickEquip records for play tests what it has equipped
    };
    void SetSignals(const Signals& signals) { _signals = signals; }
    void OnNewRecord();  // after the record has been replaced
    virtual std::vector<EffectData> GetOwnedEffect(int id, int level) const = 0;
    virtual void Save() = 0;
    virtual void TellSocketChange(const SocketChange& change) = 0;

    CollectibleLadder _ladder;
    CollectibleSockets _sockets;

private:
    void Rebuild();
    static NotificationType RedDotOf(NotificationType firstSlot, int slot) {
        return static_cast<NotificationType>(static_cast<int>(firstSlot) + slot - 1);
    }
    void SetDots();  // tells the red dots when to show
    void PushSlots();
    bool IsSlotWaiting(int slot) const;  // open, free, and somebody is there for it
    void OnRisen(MessageId message);
    ResultCode Settle(const SocketResult& result);
    ResultCode Chosen(const SocketResult& result);
    void NoteEquip(int id, int slot) const;  // for play tests
    Signals _signals;
    EffectList _ownedEffects;
};
