#pragma once
// The board of events, with a poster for each event that is open.
#include "events/event_service.h"
#include "uikit/countdown.h"
#include "uikit/lock_overlay.h"
#include "uikit/tutorial_hand.h"

// The poster of one event on the board, with its name, the time left and the button that enters the event.
class UIEventElement : public engine::Component {
public:
    Ref<Text> eventNameTxt;
    Ref<TimeRemainUI> eventSeasonTime;
    Ref<Button> enterBtn;
    Ref<UIUnlockFeature> uiUnlockFeature;                  // the padlock over the event while it is locked
    std::vector<Ref<SetLockComponent>> setLockComponents;  // the parts that are grey while the event is locked
    DESCRIBE(UIEventElement, eventNameTxt, eventSeasonTime, enterBtn, uiUnlockFeature, setLockComponents)
    void InitData(const EventService::Event& event, Action onEventOver);
    ::EventType EventType() const { return _event->type; }
    const Object& EnterButtonTransform() const { return enterBtn->Owner(); }

private:
    void CountDown();
    const EventService::Event* _event = nullptr;
    Action _onEventOver;
};

class ModalEvents : public Modal {
public:
    Ref<Object> eventParent;
    Ref<Text> statusTxt;  // says that there are no events; shown while the list is empty
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalEvents, eventParent, statusTxt, handTutorial)
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    void ShowTutorialHand(EventType type);  // points at the button that opens the event, if that is on the board
    void HideTutorialHand() { handTutorial->Hide(); }

private:
    Task<> LoadData();
    void UpdateNoEventsText();
    std::vector<Ref<UIEventElement>> _eventElements;
};
