#pragma once
#include "economy/resource_item.h"
#include "foundation/result_code.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/bought_time.h"
#include "playerdata/player_service.h"
#include "shop/membership/membership_data_config.h"

struct PlayerMembershipCollection : BasePlayerComponent {
    DateTime MembershipActiveTime = TimeConstant::TimeBase;  // when the membership began
    int64_t MembershipDuration = 0;                          // in seconds
    DateTime DailyBonusReceived = TimeConstant::TimeBase;
    ClockDoubt MembershipClockDoubt;  // set while the device's clock may have been wrong when the membership was bought
    std::vector<TimePurchase> MembershipPurchases;

    BoughtTime Time() { return {MembershipActiveTime, MembershipDuration, MembershipClockDoubt, MembershipPurchases}; }
    DESCRIBE(PlayerMembershipCollection, (MembershipActiveTime, Key("membership_active_time")),
        (MembershipDuration, Key("membership_duration")), (DailyBonusReceived, Key("daily_bonus_received")),
        (MembershipClockDoubt, Key("membership_doubt")), (MembershipPurchases, Key("membership_bought")))
};

// Membership: a gift each day, and small advantages in many features, which ask IsInActiveTime.
class MembershipService final : public PlayerServiceOf<PlayerMembershipCollection> {
public:
    MembershipService();
    void Initialize() override;
    bool IsInActiveTime() { return GetTimeRemain() > Duration(); }  // whether the player is a member now
    Duration GetTimeRemain();
    int GetDaysOfOnePurchase() const { return static_cast<int>(_data->config.duration) / TimeConstant::SECONDS_OF_ONE_DAY; }
    const std::string& GetGameProductId() const { return _data->config.gameProductId; }
    // The floor of the tower from which on members can let it be cleared automatically.
    int GetMiniGameUnlockFloor() const { return _data->config.minigameUnlockLevel; }
    // Whether members can let this floor of the tower be cleared automatically.
    bool IsUnlockInMiniGame(int miniGameFloor) const { return miniGameFloor >= GetMiniGameUnlockFloor(); }
    // By how many levels a member's climb of the ring dungeon begins above the chosen level. Its foes and its ring have the higher level.
    int GetRingDungeonRingLevelBonus() const { return _data->config.ringDungeonLevel; }
    // How many more ads a member may watch on each floor of the ring dungeon. An ad replaces the doors from which the player can choose.
    int GetRingDungeonWatchAdBonus() const { return _data->config.ringDungeonFreeRefresh; }
    std::vector<ResourceItem> GetDailyBonusRewards() const { return _data->config.GetDailyBonusRewards(); }
    bool CanClaimDailyBonus() { return IsInActiveTime() && TimeService::IsOnNewDay(GetRecord().DailyBonusReceived); }
    // Claims the daily gift. `offeredAt` is when its window opened: if that was before midnight, the gift counts as yesterday's, and today's
    // can still be claimed.
    ResultCode OnClaimDailyBonus(DateTime offeredAt = TimeService::CurrentTime());
    // Adds the paid time, and queues the thanks and the day's bonus. `layerModel`: the layer on which their windows open.
    void OnPurchaseMembershipPack(const std::string& layerModel, const Payment& payment = {});

private:
    const Membership::MembershipDataConfig* _data = nullptr;
};
