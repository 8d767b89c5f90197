#pragma once
#include <map>

#include "engine/widgets.h"
#include "uikit/notification_service.h"

ENUM(ShowNotificationType, none, dot, ad)

// The red dot of one widget.
class NotificationObserver : public engine::Component {
public:
    using Listener = std::function<void(ShowNotificationType)>;
    ShowNotificationType ShowType() const { return _showType; }
    void OnChange(ShowNotificationType type);
    int AddListener(Listener listener);  // a number to remove it by
    void RemoveListener(int listener) { _listeners.erase(listener); }

    NotificationType notificationType = NotificationType::none;
    engine::Ref<engine::Object> dot;
    DESCRIBE(NotificationObserver, notificationType, dot)

protected:
    void Created() override { OnChange(ShowNotificationType::none); }

private:
    ShowNotificationType _showType = ShowNotificationType::none;
    std::map<int, Listener> _listeners;
    int _next = 0;
};
