#include "events/event_service.h"

#include <algorithm>

#include "foundation/utility_game.h"
#include "playerdata/schedule/server_admin_load_service.h"

static const engine::Dictionary<EventType, EventTime>& Schedule() { return Singleton::Of<ServerAdminLoadService>().EventTimes(); }

// ---------------------------------------------------------------- any event

bool IEventType::IsOpen() const { return EventService::IsEventOpen(GetEventType()); }

Duration IEventType::GetTimeRemain() const {
    const auto time = EventService::GetEventTime(GetEventType());
    return time ? time->GetRemainTimeInCurrentSeason() : Duration();
}

bool IEventType::Enter() {
    const ResultCode result = OnEnterEventCalculate();
    if (!result.IsSuccess()) {
        UIService::ShowLogicCodePopup(result.LogicCode);
        return false;
    }
    const auto& page = EventService::Find(GetEventType())->page;
    if (const auto* modal = std::get_if<ModalType>(&page)) UIService::OpenModal(*modal);
    else UIService::OpenActivity(std::get<ActivityType>(page));
    return true;
}

void IEventType::PushNotification() const {
    Singleton::Of<NotificationService>().PushNotification(EventService::Find(GetEventType())->dot);
}

// ---------------------------------------------------------------- the schedule

const EventService::Event* EventService::Find(EventType type) {
    const auto found = std::ranges::find(Events(), type, &Event::type);
    return found == Events().end() ? nullptr : &*found;
}

std::optional<EventTime> EventService::GetEventTime(EventType type) {
    const EventTime* row = Schedule().Find(type);
    if (!row) return std::nullopt;
    EventTime now = *row;
    now.CalculateEventTime();
    return now;
}

bool EventService::IsEventOpen(EventType type) {
    const EventTime* row = Schedule().Find(type);
    return row && SeasonHelper::IsOpen(*row);
}

Task<std::vector<EventTime>> EventService::GetActiveEventTimes() {
    if (Schedule().empty()) co_await Singleton::Of<ServerAdminLoadService>().OnOnlineLoadData(false);
    std::vector<EventTime> open;
    for (const auto& [type, row] : Schedule())
        if (SeasonHelper::IsOpen(row)) open.push_back(*GetEventTime(type));
    co_return open;
}

ResultCode EventServiceHelper::OnCalculateEvent(EventType type) {
    if (!UtilityGame::CheckInternetConnection()) return LogicCode::NEED_CONNECT_INTERNET;
    const auto time = EventService::GetEventTime(type);
    if (!time) return LogicCode::EVENT_TIMES_NOT_HAVE_DATA;
    if (!time->IsActive) return LogicCode::EVENT_NOT_ACTIVE;
    const DateTime now = TimeService::CurrentTime();
    if (now < time->StartTime) return LogicCode::EVENT_NOT_OPENED_YET;
    return now > time->EndTime ? LogicCode::EVENT_NOT_ACTIVE : LogicCode::SUCCESS;
}

// ---------------------------------------------------------------- events that begin or end while the game runs

void EventService::Initialize() {
    for (const Event& event : Events()) {
        event.service();
        _open.push_back(IsEventOpen(event.type));
    }
    Sub(this, MessageId::new_day, [](const Message&) {
        for (const Event& event : Events()) event.service().PushNotification();
    });
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void EventService::UpdateRealTime(float) {
    for (size_t i = 0; i < _open.size(); ++i) {
        const Event& event = Events()[i];
        if (const bool isOpen = IsEventOpen(event.type); isOpen != _open[i]) {
            _open[i] = isOpen;
            event.service().PushNotification();
        }
    }
}
