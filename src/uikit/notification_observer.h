#pragma once
#include <map>

#include "engine/clip_player.h"
#include "engine/widgets.h"
#include "uikit/lock_overlay.h"
#include "uikit/notification_service.h"

// Plays the clip that makes a red dot move. It is at rest until PlayAnimations is called.
class NotificationRotate : public engine::Component {
public:
    std::string clip;
    std::vector<engine::Ref<engine::ClipPlayer>> animations;
    DESCRIBE(NotificationRotate, clip, animations)
    void PlayAnimations();
    void StopAnimations();
};

// Shows or hides a dot: red if something can be had, violet if the player would have to watch an ad for it.
void ShowDot(engine::Object& dot, ShowNotificationType type);

// Shows and hides the red dot on a widget. The test that NotificationService has for notificationType decides.
class NotificationObserver : public engine::Component {
public:
    using Listener = std::function<void(ShowNotificationType)>;
    ShowNotificationType GetDotType();   // what the dot shows, brought up to date
    int AddListener(Listener listener);  // returns the number with which RemoveListener() removes it
    void RemoveListener(int listener) { _listeners.erase(listener); }
    // Has the observed place's red dot worked out anew.
    void PushNotification() { Singleton::Of<NotificationService>().PushNotification(notificationType); }

    NotificationType notificationType = NotificationType::none;
    engine::Ref<engine::Object> notificationObject;      // the dot itself
    engine::Ref<NotificationRotate> notificationRotate;  // makes the red dot move
    engine::Ref<UIUnlockFeature> lock;                   // the widget's lock: when the feature opens, its dot is shown at once
    DESCRIBE(NotificationObserver, notificationType, notificationObject, (notificationRotate, Optional), (lock, Optional))

protected:
    void Created() override;
    void Enabled() override { PushNotification(); }

private:
    void OnChange(ShowNotificationType type);
    ShowNotificationType _showType = ShowNotificationType::none;
    std::map<int, Listener> _listeners;  // by the number that each got when it was added
    int _lastListenerNumber = 0;         // the number that the newest listener got
};
