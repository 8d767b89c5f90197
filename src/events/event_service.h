#pragma once
// The events that come and go by the operators' schedule: the travelling companies and the angry giant. Whoever wants to know
// whether one is in town asks here; what is in the schedule but has no line in event_table.cpp can't be played.
#include <optional>
#include <span>
#include <variant>

#include "foundation/result_code.h"
#include "foundation/time_update_service.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/schedule/event_time.h"
#include "uikit/feature_type.h"
#include "uikit/notification_service.h"

// What the board and the dots ask of any event.
class IEventType {
public:
    virtual ~IEventType() = default;
    virtual EventType GetEventType() const = 0;
    virtual bool IsOpen() const;                             // false as well while its tables are missing
    virtual Duration GetTimeRemain() const;                  // until it leaves
    virtual ShowNotificationType GetNotificationType() = 0;  // asked while it is open to the player. Changes nothing
    virtual ResultCode OnEnterEventCalculate() = 0;          // whether he may enter now; its season begins with it
    virtual bool Enter();                                    // opens its page. False: it says why not, or has to show something else first
    void PushNotification() const;
};

class EventService : public ServedByPlayerService, public IUpdateRealTime {
public:
    // A line of the table of events. Its poster on the board is the template named like its type.
    struct Event {
        EventType type;
        FeatureType feature;
        NotificationType dot;
        std::variant<ModalType, ActivityType> page;
        IEventType& (*service)();  // made when it is first asked for
    };
    static std::span<const Event> Events();
    static const Event* Find(EventType type);

    // The event's line of the schedule, with the window of this very moment; none without one.
    static std::optional<EventTime> GetEventTime(EventType type);
    static bool IsEventOpen(EventType type);
    // Those in town, in the schedule's order. A schedule that could not be read at the start is read now.
    static Task<std::vector<EventTime>> GetActiveEventTimes();

    void Initialize() override;  // from then on every event hears what happens
    void UpdateRealTime(float) override;

private:
    std::vector<bool> _open;
};

struct EventServiceHelper {
    // SUCCESS while its window is open and there is a network.
    static ResultCode OnCalculateEvent(EventType type);
};
