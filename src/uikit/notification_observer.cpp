#include "uikit/notification_observer.h"

void NotificationObserver::OnChange(ShowNotificationType type) {
    _showType = type;
    dot->SetActive(type != ShowNotificationType::none);
    const auto listeners = _listeners;  // one may leave while it is called
    for (const auto& [number, listener] : listeners) listener(type);
}

int NotificationObserver::AddListener(Listener listener) {
    _listeners[++_next] = std::move(listener);
    return _next;
}
