#pragma once
// What every saved collection has: whose it is and when it was last written.
//
//   struct PlayerRingCollection : BasePlayerComponent {
//       engine::Dictionary<int32_t, PlayerRing> Rings;
//       bool IsTipSeen = false;
//       DESCRIBE(PlayerRingCollection, (Rings, Key("rings")), (IsTipSeen, DeviceOnly))
//   };
#include <string>

#include "foundation/messages.h"
#include "foundation/time_service.h"

struct BasePlayerComponent {
    BasePlayerComponent();  // sets LastSaveTime; PlayerId is updated when the player binds an account
    BasePlayerComponent(const BasePlayerComponent&) = delete;
    virtual ~BasePlayerComponent();

    std::string PlayerId;
    DateTime LastSaveTime;
    DESCRIBE(BasePlayerComponent, (PlayerId, Key("_id")), (LastSaveTime, Key("last_save_time")))

private:
    void OnBindingAccountSuccess();
    ISubscription _binding;  // calls OnBindingAccountSuccess when the player has bound an account
};
