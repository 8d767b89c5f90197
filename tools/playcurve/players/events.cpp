// Claims the login rewards of the first seven visits and of the running calendars, and what the fruit events give for summons. In the letter
// event it trades the collected letters for tickets, and draws prizes with them.
#include "events/calendar/event_login_service.h"
#include "events/fruit/event_summon_service.h"
#include "events/letters/event_letter_service.h"
#include "events/seven_days/seven_day_login_service.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

class EventsPlayer : public FeaturePlayer {
    static bool IsRunning(EventType type) {
        const EventService::Event& event = *EventService::Find(type);
        return FeatureGate::IsOpen(event.feature) && event.service().IsOpen();
    }
    engine::Task<> ClaimAndPlay() override {
        const OnlineScope online;
        co_await EventService::GetActiveEventTimes();
        PlayerService::Of<SevenDayLoginService>().CheckIn();
        for (const EventType calendar : {EventType::event_login, EventType::event_halloween_login})
            if (IsRunning(calendar) && LoginEventService::Of(calendar).CanCheckInLogin()) LoginEventService::Of(calendar).OnClaimReward();
        if (!IsRunning(EventType::event_letter)) co_return;
        auto& letters = PlayerService::Of<EventLetterService>();
        letters.FirstShowEvent();
        letters.ExchangeTicket();
        while (letters.GetItemGacha().IsSuccess()) {}
    }
    void SpendAndEquip() override {
        for (const EventType fruitEvent : kFruitEvents) {
            if (!IsRunning(fruitEvent)) continue;
            auto& service = FruitEventService::Of(fruitEvent);
            service.FirstShowEvent();
            for (const SummonLevelRequired& slot : service.Slots()) service.ExchangeSummonToFruit(slot.level);
            for (const WealthyBarDataCsv& chest : service.GetBonusRewardConfig()) service.ClaimBonusReward(chest.summonRequired);
        }
    }
    std::string DescribeProgress() override {
        std::string told;
        for (const EventType fruitEvent : kFruitEvents)
            if (IsRunning(fruitEvent))
                told += fmt::format("{}{} {} pulls", told.empty() ? "" : ", ", engine::EnumName(fruitEvent),
                    FruitEventService::Of(fruitEvent).TotalSummon());
        return told;
    }
    static constexpr EventType kFruitEvents[] = {EventType::event_summon, EventType::event_new_year, EventType::event_lunar_new_year};
};
const RegisterFeaturePlayer<EventsPlayer> events;

}  // namespace
