// All events that can be played, in the order in which their services are created. A new event needs a line here, a member of EventType,
// FeatureType and NotificationType, a row of features.csv that says when it is unlocked, a poster <type>.xml below assets/views/events, a
// name in assets/strings, and its times in assets/cloud/server_admin/event_times_new_1.json. docs/operating.md lists the events for
// operators.
#include "events/calendar/event_login_service.h"
#include "events/fruit/event_summon_service.h"
#include "events/giant/event_angry_giant_service.h"
#include "events/letters/event_letter_service.h"

extern const ModalType modal_event_angry_giant, modal_event_new_year, modal_event_lunar_new_year, modal_event_summon,
    modal_event_letter_collect;

template <class Service>
static IEventType& Of() {
    return PlayerService::Of<Service>();
}

std::span<const EventService::Event> EventService::Events() {
    static const Event all[] = {
        {EventType::event_angry_giant, FeatureType::event_angry_giant, NotificationType::event_angry_giant, modal_event_angry_giant,
            &Of<EventAngryGiantService>},
        {EventType::event_new_year, FeatureType::event_new_year, NotificationType::event_new_year, modal_event_new_year,
            &Of<EventNewYearService>},
        {EventType::event_lunar_new_year, FeatureType::event_lunar_new_year, NotificationType::event_lunar_new_year,
            modal_event_lunar_new_year, &Of<EventLunarNewYearService>},
        {EventType::event_summon, FeatureType::event_summon, NotificationType::event_summon, modal_event_summon, &Of<EventSummonService>},
        {EventType::event_letter, FeatureType::event_letter, NotificationType::event_letter, modal_event_letter_collect,
            &Of<EventLetterService>},
        {EventType::event_login, FeatureType::event_login, NotificationType::event_login, ActivityType::activity_event_login,
            &Of<EventLoginService>},
        {EventType::event_halloween_login, FeatureType::event_halloween_login, NotificationType::event_halloween_login_reward,
            ActivityType::activity_event_halloween_login, &Of<EventHalloweenService>},
    };
    return all;
}
