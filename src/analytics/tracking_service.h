#pragma once
// Counts how long the player has played and how many purchases he has made, ever.
#include "foundation/time_update_service.h"
#include "playerdata/player_service.h"

struct PlayerTrackingCollection : BasePlayerComponent {
    double OnlineTime = 0;  // in seconds
    int32_t IAPCount = 0;   // purchases with real money
    DESCRIBE(PlayerTrackingCollection, (OnlineTime, Key("online_time")), (IAPCount, Key("iap_count")))
};

class TrackingService final : public PlayerServiceOf<PlayerTrackingCollection>, public IUpdateRealTime {
public:
    TrackingService();
    void Initialize() override;
    double GetOnlineTime() { return GetRecord().OnlineTime; }  // seconds that the player has played in all
    int GetIAPCount() { return GetRecord().IAPCount; }
    void IncreaseIAP();  // counts one more purchase
    void UpdateRealTime(float dt) override;
    // Marks the time of play for saving, when the game goes to the background or ends. Otherwise it is written along with the next
    // purchase.
    static void SavePlayTime();

protected:
    void FillNewRecord(PlayerTrackingCollection&) override { SavePlayerCollection(); }

private:
    DateTime _onlineTimeCountedUntil;
};
