// Sets up all timed events for pictures: they are running, and the player has taken part for some days.
#include "events/calendar/event_login_service.h"
#include "events/fruit/event_summon_service.h"
#include "events/letters/event_letter_service.h"
#include "economy/gacha_type.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress events([] {
    auto& schedule = Singleton::Of<ServerAdminLoadService>().EventTimes();
    for (const EventService::Event& event : EventService::Events()) {
        EventTime time;
        time.EventType = event.type;
        time.FirstSeason = TimeService::TodayMidnight() - Duration::FromDays(5);
        time.SeasonDuration = 21 * TimeConstant::SECONDS_OF_ONE_DAY;
        schedule[event.type] = time;
    }
    for (const EventType type : {EventType::event_summon, EventType::event_new_year, EventType::event_lunar_new_year})
        FruitEventService::Of(type).CanGetFruit();
    Pub(nullptr, MessageId::on_gacha_success, GachaMessage{GachaType::gear, 80});
    FruitEventService::Of(EventType::event_summon).ExchangeSummonToFruit(2);
    auto& letters = PlayerService::Of<EventLetterService>();
    for (int i = 0; i < 12; ++i)
        for (const ResourceItem& letter : letters.GetDropLetters()) letters.OnGetLetter(letter);
    for (const EventType type : {EventType::event_login, EventType::event_halloween_login}) {
        LoginEventService::Of(type).OnEnterEventCalculate();
        for (int day = 1; day < 4; ++day) LoginEventService::Of(type).CheatLoginDay();
        LoginEventService::Of(type).OnClaimReward();  // an unclaimed calendar would open by itself
    }
});

}  // namespace
