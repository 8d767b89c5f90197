#pragma once
// The login calendars: each day on which the player comes opens the next reward, however many days he has missed. Further rewards come
// after a certain number of such days. Two events have a calendar: the brass band and the ghost train.
#include "events/calendar/login_config_data.h"
#include "events/scheduled_event.h"

ENUM(EventLoginRewardState, Normal, Claimable, Claimed)

// One day of a login calendar: its reward, and whether that can be claimed.
struct EventLoginRewardMessage {
    int day = 0;
    ResourceItem reward;
    EventLoginRewardState state = EventLoginRewardState::Normal;
};

struct PlayerEventLoginCollection : BasePlayerComponent {
    DateTime SeasonStartTime;
    int32_t LoggedDayNumber = 0;  // on how many days of the season the player has logged in
    DateTime LastTimeLogin = TimeConstant::TimeBase;
    std::vector<int32_t> DailyRewardClaimed, CumulativeRewardClaimed;  // the days whose rewards have been claimed
    PastSeasons Past;

    void OnNewSeason(DateTime season);
    void OnLoginNewDay();
    EventLoginRewardState GetRewardState(int day, const std::vector<int32_t>& claimed) const;
    DESCRIBE(PlayerEventLoginCollection, (SeasonStartTime, Key("season_start_time")), (LoggedDayNumber, Key("logged_day_number")),
        (LastTimeLogin, Key("last_time_login")), (DailyRewardClaimed, Key("daily_reward_claimed")),
        (CumulativeRewardClaimed, Key("cumulative_reward_claimed")), (Past, Key("left_seasons")))
};

// A live event that rewards the player for the days on which he logs in. Each such event has a class of its own, below.
class LoginEventService : public ScheduledEvent<PlayerEventLoginCollection, LoginConfigData> {
public:
    static constexpr int DAYS_OF_A_PAGE = 7;
    static LoginEventService& Of(EventType type) { return static_cast<LoginEventService&>(EventService::Find(type)->service()); }
    void SavePlayerCollection() override;         // writes all records to the disk at once, with the rewards in them
    ResultCode OnEnterEventCalculate() override;  // also counts today as a login day; needs a network
    ShowNotificationType GetNotificationType() override { return Dot(IsOfThisSeason() && IsAnyClaimable(GetRecord())); }

    // Whether a reward can be claimed. Also counts today as a login day; false without a network.
    bool CanCheckInLogin() { return OnEnterEventCalculate().IsSuccess() && IsHaveAnyRewardCanClaim(); }
    bool IsHaveAnyRewardCanClaim() { return IsAnyClaimable(UpToDateRecord()); }
    std::vector<EventLoginRewardMessage> GetLoginDailyRewardByPage(int pageId);  // pageId: 0 is the first page
    std::vector<EventLoginRewardMessage> GetLoginCumulativeReward();  // lists the rewards for numbers of login days, claimed or not
    int CountPages() const;                                           // how many pages the days of the calendar fill
    int GetCurrentDailyRewardNeedShow();                              // the index of the page with the next reward
    void CheatLoginDay();                                             // for developers: counts one more login day
    // Claims all open rewards and returns them.
    std::vector<ResourceItem> OnClaimReward();

protected:
    using ScheduledEvent::ScheduledEvent;
    template <class Table>
    void SetUp() {
        ScheduledEvent::SetUp<Table>();
        Listen(
            MessageId::new_day,
            [this](const Message&) {
                if (IsOpen()) OnEnterEventCalculate();
            },
            MessagePriority::HIGHEST);
    }

private:
    void MendRecord(PlayerEventLoginCollection& record) override { Mend(record.LoggedDayNumber); }
    bool IsAnyClaimable(const PlayerEventLoginCollection& record) const;
};

class EventLoginService final : public LoginEventService {
public:
    EventLoginService();
    void Initialize() override { SetUp<EventLogin::EventLoginConfigData>(); }
};

class EventHalloweenService final : public LoginEventService {
public:
    EventHalloweenService();
    void Initialize() override { SetUp<EventHalloween::EventHalloweenConfigData>(); }
};
