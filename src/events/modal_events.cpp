#include "events/modal_events.h"

#include <ranges>

#include "analytics/trackers.h"
#include "engine/templates.h"
#include "foundation/localize_service.h"
#include "foundation/utility_game.h"
#include "uikit/feature_gate.h"

void UIEventElement::InitData(const EventService::Event& event, Action onEventOver) {
    _event = &event;
    _onEventOver = std::move(onEventOver);
    const std::string_view name = engine::EnumName(event.type);
    uiUnlockFeature->onUnlock = [this] {
        for (const auto& part : setLockComponents) part->SetLock(false);
    };
    for (const auto& part : setLockComponents) part->SetLock(true);
    uiUnlockFeature->ChangeFeatureType(event.feature);
    eventNameTxt->Set(LocalizeService::GetLocalizedString(name));
    CountDown();
    enterBtn->onClick = [&event, name] {
        if (event.service().Enter()) FirebaseButtonClickTracker::LogEventButton(name);
    };
    event.service().PushNotification();
}

// Counts down to the end of the event, and hides its poster then. If its next season begins at that very moment, it counts on.
void UIEventElement::CountDown() {
    const auto end = [this] {
        if (_event->service().IsOpen()) return CountDown();
        Owner().SetActive(false);
        _onEventOver();
    };
    eventSeasonTime->SetData(_event->service().GetTimeRemain(), end, true);
}

Task<> ModalEvents::Initialize(Args) {
    if (UtilityGame::CheckInternetConnection()) LoadData().Forget();
    return {};
}

void ModalEvents::DidPushEnter(Args args) {
    Modal::DidPushEnter(args);
    if (UtilityGame::CheckInternetConnection()) return;
    UIService::CloseModal(Owner());
    UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::NEED_CONNECT_INTERNET));
}

Task<> ModalEvents::LoadData() {
    const Ref<ModalEvents> self = this;
    const std::vector<EventTime> open = co_await EventService::GetActiveEventTimes();
    if (!self) co_return;
    for (const EventTime& time : open) {
        const EventService::Event* event = EventService::Find(time.EventType);
        const std::string_view poster = engine::EnumName(time.EventType);
        if (!event || !event->service().IsOpen() || !FeatureGate::HasView(poster)) continue;
        Object* made = GetGame().GetTemplates().Make(poster, eventParent.Get());
        auto* element = made ? made->Get<UIEventElement>() : nullptr;
        if (!element) continue;
        element->InitData(*event, [this] { UpdateNoEventsText(); });
        _eventElements.push_back(element);
    }
    UpdateNoEventsText();
}

void ModalEvents::UpdateNoEventsText() {
    statusTxt->Owner().SetActive(std::ranges::none_of(_eventElements, [](const auto& element) { return element->Owner().ActiveSelf(); }));
    statusTxt->Set(LocalizeService::GetLocalizedString("not_have_events"));
}

void ModalEvents::ShowTutorialHand(EventType type) {
    for (const auto& element : std::views::reverse(_eventElements))
        if (element->EventType() == type) return handTutorial->PointAt(element->EnterButtonTransform(), TutorialHandDirection::left_up);
}
