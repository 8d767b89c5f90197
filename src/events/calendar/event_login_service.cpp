#include "events/calendar/event_login_service.h"

#include <algorithm>

#include "economy/resource_service.h"
#include "playerdata/player_event_save_load_service.h"

// Called after the tables are loaded: sorts their rows by day.
void LoginConfigData::Convert() {
    std::ranges::sort(loginDaily, {}, &EventLoginDailyCsv::day);
    std::ranges::sort(loginCumulative, {}, &EventLoginCumulativeCsv::day);
}

// ---------------------------------------------------------------- the record

void PlayerEventLoginCollection::OnNewSeason(DateTime season) {
    SeasonStartTime = season;
    LoggedDayNumber = 0;
    LastTimeLogin = TimeConstant::TimeBase;
    DailyRewardClaimed.clear();
    CumulativeRewardClaimed.clear();
}

void PlayerEventLoginCollection::OnLoginNewDay() {
    LastTimeLogin = TimeService::CurrentTime();
    ++LoggedDayNumber;
}

EventLoginRewardState PlayerEventLoginCollection::GetRewardState(int day, const std::vector<int32_t>& claimed) const {
    if (LoggedDayNumber < day) return EventLoginRewardState::Normal;
    return std::ranges::find(claimed, day) != claimed.end() ? EventLoginRewardState::Claimed : EventLoginRewardState::Claimable;
}

// ---------------------------------------------------------------- days

void LoginEventService::SavePlayerCollection() {
    ScheduledEvent::SavePlayerCollection();
    PlayerEventSaveLoadService::ForceSave(GetEventType(), true);
}

ResultCode LoginEventService::OnEnterEventCalculate() {
    const ResultCode result = ScheduledEvent::OnEnterEventCalculate();
    if (!result.IsSuccess() || !TimeService::IsOnNewDay(GetRecord().LastTimeLogin)) return result;
    GetRecord().OnLoginNewDay();
    SavePlayerCollection();
    PushNotification();
    return result;
}

void LoginEventService::CheatLoginDay() {
    UpToDateRecord().OnLoginNewDay();
    SavePlayerCollection();
}

// ---------------------------------------------------------------- rewards

bool LoginEventService::IsAnyClaimable(const PlayerEventLoginCollection& record) const {
    const auto isClaimable = [&record](const std::vector<int32_t>& claimed) {
        return [&](const auto& row) { return record.GetRewardState(row.day, claimed) == EventLoginRewardState::Claimable; };
    };
    return std::ranges::any_of(Config().loginDaily, isClaimable(record.DailyRewardClaimed)) ||
           std::ranges::any_of(Config().loginCumulative, isClaimable(record.CumulativeRewardClaimed));
}

std::vector<EventLoginRewardMessage> LoginEventService::GetLoginDailyRewardByPage(int pageId) {
    const PlayerEventLoginCollection& record = UpToDateRecord();
    std::vector<EventLoginRewardMessage> page;
    for (const EventLoginDailyCsv& row : Config().loginDaily)
        if ((row.day - 1) / DAYS_OF_A_PAGE == pageId)
            page.push_back({row.day, row.reward.ToResourceItem(), record.GetRewardState(row.day, record.DailyRewardClaimed)});
    return page;
}

std::vector<EventLoginRewardMessage> LoginEventService::GetLoginCumulativeReward() {
    const PlayerEventLoginCollection& record = UpToDateRecord();
    std::vector<EventLoginRewardMessage> all;
    for (const EventLoginCumulativeCsv& row : Config().loginCumulative)
        all.push_back({row.day, row.reward.ToResourceItem(), record.GetRewardState(row.day, record.CumulativeRewardClaimed)});
    return all;
}

int LoginEventService::CountPages() const {
    return Config().loginDaily.empty() ? 1 : (Config().loginDaily.back().day - 1) / DAYS_OF_A_PAGE + 1;
}

int LoginEventService::GetCurrentDailyRewardNeedShow() {
    const PlayerEventLoginCollection& record = UpToDateRecord();
    for (const EventLoginDailyCsv& row : Config().loginDaily)
        if (record.GetRewardState(row.day, record.DailyRewardClaimed) == EventLoginRewardState::Claimable ||
            row.day == record.LoggedDayNumber + 1)
            return std::clamp(row.week - 1, 0, CountPages() - 1);
    return 0;
}

std::vector<ResourceItem> LoginEventService::OnClaimReward() {
    PlayerEventLoginCollection& record = UpToDateRecord();
    std::vector<ResourceItem> open;
    const auto take = [&](const auto& rows, std::vector<int32_t>& claimed) {
        for (const auto& row : rows) {
            if (record.GetRewardState(row.day, claimed) != EventLoginRewardState::Claimable) continue;
            open.push_back(row.reward.ToResourceItem());
            claimed.push_back(row.day);
        }
    };
    take(Config().loginDaily, record.DailyRewardClaimed);
    take(Config().loginCumulative, record.CumulativeRewardClaimed);
    if (open.empty()) return {};
    const auto rewards = ResourceService::CombineResources(ResourceService::GetRewardConverted(open));
    ResourceService::AddAll(rewards, EarnSource::event_halloween_login, std::to_string(record.LoggedDayNumber));
    SavePlayerCollection();
    PushNotification();
    return rewards;
}

EventLoginService::EventLoginService() : LoginEventService(EventType::event_login, "player_event_login") {}
EventHalloweenService::EventHalloweenService() : LoginEventService(EventType::event_halloween_login, "player_event_halloween") {}
