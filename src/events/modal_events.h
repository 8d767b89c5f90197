#pragma once
// The board at the stage door: a poster for each company in town.
#include "events/event_service.h"
#include "uikit/countdown.h"
#include "uikit/lock_overlay.h"
#include "uikit/tutorial_hand.h"

class UIEventElement : public engine::Component {
public:
    Ref<Text> eventNameTxt;
    Ref<TimeRemainUI> eventSeasonTime;
    Ref<Button> enterBtn;
    Ref<UIUnlockFeature> uiUnlockFeature;
    std::vector<Ref<SetLockComponent>> setLockComponents;
    DESCRIBE(UIEventElement, eventNameTxt, eventSeasonTime, enterBtn, uiUnlockFeature, setLockComponents)
    void InitData(const EventService::Event& event, Action onLeave);
    ::EventType EventType() const { return _event->type; }
    const Object& EnterButtonTransform() const { return enterBtn->Owner(); }

private:
    void CountDown();
    const EventService::Event* _event = nullptr;
    Action _onLeave;
};

class ModalEvents : public Modal {
public:
    Ref<Object> eventParent;
    Ref<Text> statusTxt;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalEvents, eventParent, statusTxt, handTutorial)
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    void ShowTutorialHand(EventType type);  // at the way into that event, if it is in town
    void HideTutorialHand() { handTutorial->Hide(); }

private:
    Task<> LoadData();
    void LoadStatus();
    std::vector<Ref<UIEventElement>> _eventElements;
};
