#include "events/register.h"

#include "economy/known_ids.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "events/calendar/activity_event_login.h"
#include "events/fruit/modal_event_summon.h"
#include "events/giant/register_giant.h"
#include "events/letters/letter_views.h"
#include "events/modal_events.h"
#include "events/seven_days/activity_seven_day_login.h"
#include "foundation/questions.h"
#include "start/start_game.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"

// Adds the tables of the events to those that are loaded when the game starts.
static void AddTables() {
    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddTableToPreload<EventSummon::Model::DataCsv::EventSummonConfigData>();
    tables.AddTableToPreload<EventNewYear::Model::EventNewYearConfigData>();
    tables.AddTableToPreload<EventLunarNewYear::EventLunarNewYearConfigData>();
    tables.AddTableToPreload<EventLogin::EventLoginConfigData>();
    tables.AddTableToPreload<EventHalloween::EventHalloweenConfigData>();
    tables.AddTableToPreload<EventLetter::Model::DataCsv::EventLetterConfigData>();
    tables.AddTableToPreload<SevenDayLogin::SevenDayLoginDataConfig>();
}

static constexpr EventType kCalendars[] = {EventType::event_login, EventType::event_halloween_login};

static void CountLoginDay() {
    for (const EventType type : kCalendars)
        if (FeatureGate::IsOpen(EventService::Find(type)->feature)) LoginEventService::Of(type).OnEnterEventCalculate();
}

void RegisterEvents(engine::Game& game) {
    game.GetTemplates()
        .Register<UIEventElement, ModalEvents, EventSummonFruit, ModalEventSummon, EventLoginRewardUI, ActivityEventLogin,
            ActivitySevenDayLogin, LetterUI, ModalEventLetterCollect, EventLetterItemGachaUI, ModalEventLetterGacha>();
    AddTables();
    RegisterGiant(game);
    PlayerService::Register<EventService>(19);
    PlayerService::Register<SevenDayLoginService>(23);

    auto& dots = Singleton::Of<NotificationService>();
    for (const EventService::Event& event : EventService::Events())
        dots.SetTest(event.dot, [&event] {
            return FeatureGate::IsOpen(event.feature) && event.service().IsOpen() ? event.service().GetNotificationType()
                                                                                  : ShowNotificationType::none;
        });
    dots.SetTest(NotificationType::seven_day_login, [] { return PlayerService::Of<SevenDayLoginService>().GetNotification(); });

    Asked().droppedLetters = [] { return PlayerService::Of<EventLetterService>().GetDropLetters(); };
    ResourceService::SetOwner(
        ResourceType::event_letter_letter, [](const ResourceItem& letter) { PlayerService::Of<EventLetterService>().OnGetLetter(letter); });
    KnownIds::Set(ResourceType::event_letter_letter, [](int id) {
        const auto& letters = PlayerService::Of<EventLetterService>().GetLetterConfigs();
        return std::ranges::find(letters, id, &LetterConfig::id) != letters.end();
    });

    // Counts the login day at once, as the calendar's page may have to wait for other pages until the player leaves.
    StartGame::At(StartMoment::Online, []() -> engine::Task<> { return CountLoginDay(), engine::Task<>(); });
    Sub(&game, MessageId::new_day, [](const Message&) { CountLoginDay(); });
    Turns::AddDailyStep(ViewQueueTurn::Reward, &SevenDayLoginService::OpenUnlessCheckedIn);
    for (const EventType type : kCalendars)
        Turns::AddDailyStep(ViewQueueTurn::Reward, [type] { return ActivityEventLogin::OpenIfClaimable(type); });
    // The day on which a calendar is unlocked counts as its first.
    Sub(&game, MessageId::unlock_feature_has_new_unlocked, [](const Message& m) {
        for (const EventType type : kCalendars) {
            const auto& opened = m.As<std::vector<FeatureType>>();
            if (std::ranges::find(opened, EventService::Find(type)->feature) == opened.end()) continue;
            LoginEventService::Of(type).OnEnterEventCalculate();
            Turns::WaitForHomeScreen(ViewQueueTurn::Reward, [type] { return ActivityEventLogin::OpenIfClaimable(type); });
        }
    });
}
