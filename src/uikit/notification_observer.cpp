#include "uikit/notification_observer.h"

void NotificationRotate::PlayAnimations() {
    for (const auto& animation : animations) animation->Play(clip, true);
}

void NotificationRotate::StopAnimations() {
    for (const auto& animation : animations) animation->Stop();
}

void ShowDot(engine::Object& dot, ShowNotificationType type) {
    dot.SetActive(type != ShowNotificationType::none);
    if (auto* image = dot.Get<engine::Image>()) image->SetSprite(type == ShowNotificationType::ad ? "ui/dot_ad" : "ui/dot");
}

void NotificationObserver::Created() {
    notificationObject->SetActive(false);
    Sub(this, notificationType, [this](const Message& m) { OnChange(m.As<ShowNotificationType>()); });
    if (lock)
        lock->onUnlock = [this, before = lock->onUnlock] {
            if (before) before();
            PushNotification();
        };
}

ShowNotificationType NotificationObserver::GetDotType() {
    Singleton::Of<NotificationService>().UpdateDots(notificationType);
    return _showType;
}

void NotificationObserver::OnChange(ShowNotificationType type) {
    _showType = type;
    ShowDot(*notificationObject, type);
    if (notificationRotate) notificationRotate->StopAnimations();
    const auto listeners = _listeners;  // a copy: a listener may remove itself while it is called
    for (const auto& [number, listener] : listeners) listener(type);
}

int NotificationObserver::AddListener(Listener listener) {
    _listeners[++_lastListenerNumber] = std::move(listener);
    return _lastListenerNumber;
}
