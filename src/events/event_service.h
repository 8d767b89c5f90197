#pragma once
// The events that operators open and close by a schedule. An event that is in the schedule but has no line in event_table.cpp cannot be
// played.
#include <optional>
#include <span>
#include <variant>

#include "foundation/result_code.h"
#include "foundation/time_update_service.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/schedule/event_time.h"
#include "uikit/feature_type.h"
#include "uikit/notification_service.h"

// What the board of events and the red dots need to know about any event.
class IEventType {
public:
    virtual ~IEventType() = default;
    virtual EventType GetEventType() const = 0;
    virtual bool IsOpen() const;                             // also false while the event's tables are missing
    virtual Duration GetTimeRemain() const;                  // until the present season ends
    virtual ShowNotificationType GetNotificationType() = 0;  // called only while the event is open and unlocked; changes nothing
    virtual ResultCode OnEnterEventCalculate() = 0;          // whether the player may enter now; also begins the season if it is new
    virtual bool Enter();                                    // opens the event's page. False: a message or another page was shown instead
    void PushNotification() const;                           // updates the event's red dot
};

// Knows all live events, and which of them are open.
class EventService : public ServedByPlayerService, public IUpdateRealTime {
public:
    // A line of the table of events. Its poster on the board is the template named like its type.
    struct Event {
        EventType type;
        FeatureType feature;
        NotificationType dot;
        std::variant<ModalType, ActivityType> page;
        IEventType& (*service)();  // returns the event's service, which is made at the first call
    };
    static std::span<const Event> Events();
    static const Event* Find(EventType type);

    // The event's row of the schedule, with the times of its present season; none if the schedule lacks the event.
    static std::optional<EventTime> GetEventTime(EventType type);
    static bool IsEventOpen(EventType type);
    // The events that are open now, in the schedule's order. Loads the schedule first if that failed at the start of the game.
    static Task<std::vector<EventTime>> GetActiveEventTimes();

    void Initialize() override;  // creates the services of all events, so that they follow the game's messages
    void UpdateRealTime(float) override;

private:
    std::vector<bool> _open;  // whether each event was open at the last check
};

// Says whether the player can enter an event now.
struct EventServiceHelper {
    // SUCCESS while the event is open and there is a network.
    static ResultCode OnCalculateEvent(EventType type);
};
