#pragma once
// Rewards for a new player's first seven visits: one on each day he comes, however many days lie between. They are unlocked by main quest
// 30.
#include <algorithm>

#include "economy/resource_item.h"
#include "playerdata/player_service.h"
#include "uikit/notification_service.h"

struct SevenDayLoginConstant {
    // The main quest with which the daily rewards begin, and the index of the last day; the first is 0.
    static constexpr int MAIN_QUEST_ID_CONDITION = 30, MAX_DAY_INDEX_CHECK_IN = 6;
};

struct LoginReward {
    int32_t dayIndex = 0;  // 0 is the first day
    std::vector<RewardDataConfig> rewards;
    std::vector<ResourceItem> GetRewards() const { return ToResourceItems(rewards); }
    DESCRIBE(LoginReward, dayIndex, rewards)
};

namespace SevenDayLogin {

struct SevenDayLoginDataConfig {
    std::vector<LoginReward> days;
    engine::Dictionary<int32_t, LoginReward> dayLoginConfigs;
    void Convert();  // called after loading: fills the map from the rows
    DESCRIBE(SevenDayLoginDataConfig, days)
};

}  // namespace SevenDayLogin

struct PlayerSevenDayLoginCollection : BasePlayerComponent {
    DateTime TimeRefresh = TimeService::TodayMidnight();  // the day on which the player last took a reward
    int32_t CurrentDayIndexCheckIn = -1;                  // the day whose reward was taken last; -1: none
    bool IsUnlock = false, IsCheckIn = false;             // IsCheckIn: a reward was taken on the day of TimeRefresh
    DESCRIBE(PlayerSevenDayLoginCollection, (TimeRefresh, Key("time_refresh")), (CurrentDayIndexCheckIn, Key("current_day_index_check_in")),
        (IsUnlock, Key("is_unlock")), (IsCheckIn, Key("is_check_in")))
};

class SevenDayLoginService final : public PlayerServiceOf<PlayerSevenDayLoginCollection> {
public:
    SevenDayLoginService();
    void Initialize() override;
    void UpdatePlayerCollection() override;

    bool IsUnlock() { return GetRecord().IsUnlock; }  // whether the player has got far enough for this calendar
    bool IsClaimAll() { return GetRecord().CurrentDayIndexCheckIn >= SevenDayLoginConstant::MAX_DAY_INDEX_CHECK_IN; }
    bool IsClaim(int dayIndex) { return GetRecord().CurrentDayIndexCheckIn >= dayIndex; }  // whether that day's reward has been taken
    bool CanCheckIn();                                                                     // whether the player can take today's reward
    bool CanClaim(int dayIndex) { return CanCheckIn() && dayIndex == GetRecord().CurrentDayIndexCheckIn + 1; }
    const engine::Dictionary<int32_t, LoginReward>& GetDayConfigs() const { return _config->dayLoginConfigs; }
    ShowNotificationType GetNotification() { return Dot(CanCheckIn()); }
    static Task<> OpenUnlessCheckedIn();  // opens the page once, after it was unlocked, unless the player has taken today's reward already
    // Takes today's reward and returns it; nothing when it has been taken already.
    std::vector<ResourceItem> CheckIn();

private:
    void MendRecord(PlayerSevenDayLoginCollection& record) override {
        record.CurrentDayIndexCheckIn = std::max(record.CurrentDayIndexCheckIn, -1);
    }
    // Unlocks the rewards if the main quest has got that far; returns whether that has just happened.
    bool CheckUnlockEvent(int mainQuestId);
    const SevenDayLogin::SevenDayLoginDataConfig* _config = nullptr;
};
