#pragma once
// Small helpers that many views and things of the stage share.
#include <memory>

#include "foundation/ui/view.h"

// A handle of a call that is still to come. The call comes even if the handle is dropped.
class DelayedCall {
public:
    DelayedCall() = default;
    explicit DelayedCall(std::shared_ptr<bool> waiting) : _waiting(std::move(waiting)) {}
    bool IsWaiting() const { return _waiting && *_waiting; }
    void Stop() {
        if (_waiting) *_waiting = false;
    }

private:
    std::shared_ptr<bool> _waiting;  // set to false when the call is made or cancelled
};

struct Extension {  // delayed calls for components, and the scroll position with which a list opens
    // Call `callback` after a time, unless the component is hidden now or has been hidden by then.
    static DelayedCall StartDelayMethod(engine::Component& mono, float time, Action callback);  // `time`: seconds of game time
    static DelayedCall StartDelayMethodByFrame(engine::Component& mono, int frameCount, Action callback);
    static DelayedCall StartDelayMethodRealTime(engine::Component& mono, float time, Action callback);
    // Moves a list to this position (1 is the top) and switches its scrolling off. Its view sets `scrolls` again once it has opened.
    static void SetUp(ScrollView& scrollRect, float verticalNormalizedPosition);
};

// Scrolls a view to one of the things in it.
struct ScrollRectService {
    // The position that the content must have for the target to be at the view's pivot.
    static engine::Vec2 GetAnchoredPosition(const ScrollView& scrollRect, const Object& target);
    // Moves the target to the middle of the view, or as near to it as the ends of the list allow.
    static void BringIntoView(ScrollView& scrollRect, const Object& target, float seconds);
};

// Sets the drawing order of its object when it appears: the further from the line y = 0, the further in front.
class SortLayer : public engine::Component {
public:
    DESCRIBE(SortLayer)

protected:
    void Created() override { UpdateDrawOrder(); }
    void Enabled() override;

private:
    void UpdateDrawOrder();
};
