#pragma once
// Passes touches, the wheel and keys on to the widgets. Events come from the window or from a test;
// the frontmost widget under the finger gets them.
#include <string>
#include <vector>

#include "engine/draw/window.h"
#include "engine/object.h"

namespace engine {

struct PointerEvent {
    int pointerId = 0;
    Vec2 position;       // in the interface's coordinates
    Vec2 start;          // where the finger came down
    Vec2 move;           // since the last event
    double seconds = 0;  // since the finger came down
};

// A component that answers to fingers. A press goes to the frontmost Touchable under the finger or, if its WantsPress() is false, to the
// nearest one around it that wants presses; pictures and texts let fingers through. A component that got OnDown gets
// all later events of that finger until OnUp or OnCancelled. A drag begins after 12 units; then a surrounding scroll view may take over,
// and the pressed component gets OnCancelled.
class Touchable : public Component {
public:
    virtual bool WantsPress() const { return true; }
    virtual bool WantsDrag() const { return false; }
    // Whether the widget takes a drag that begins in the direction `way`. A list only takes drags in a direction in which it scrolls.
    virtual bool Drags(Vec2 way) const { return true; }
    virtual void OnDown(const PointerEvent& e) {}
    virtual void OnClick(const PointerEvent& e) {}  // the finger came up on the widget, without a drag
    virtual void OnUp(const PointerEvent& e) {}
    virtual void OnCancelled() {}                   // the finger slid off, a scroll view took it over, or the widget was hidden
    virtual void OnEnter(const PointerEvent& e) {}  // the finger slid off and back onto the widget
    virtual void OnDragBegin(const PointerEvent& e) {}
    virtual void OnDrag(const PointerEvent& e) {}
    virtual void OnDragEnd(const PointerEvent& e) {}
    virtual void OnWheel(Vec2 amount) {}
    virtual bool Hits(Vec2 localPoint) const;  // whether the point lies on the widget: by default, in its rectangle
    bool IsInteractable() const;               // whether the object and all above it are interactable
};

class TextInput;

class Input {
public:
    explicit Input(Game& game);
    ~Input();
    void Handle(const InputEvent& event);
    // What a finger at this point of the interface would touch; null for the stage behind.
    Touchable* At(Vec2 point) const;
    // No finger is answered while any lock is held.
    void Lock();
    void Unlock() {
        if (_locks > 0) --_locks;
    }
    bool IsLocked() const { return _locks > 0; }
    bool IsAnswering() const { return _answeringDepth > 0; }  // whether the code that runs now was started by a finger or a key
    void CancelAll();                                         // every finger that is down is forgotten
    std::function<void()> onBack;                             // the back key; the navigator listens
    std::function<void(const PointerEvent&)> onTouch;         // called for each finger that comes down, to draw a sparkle there
    double LastTouch() const { return _lastTouch; }           // Game::UnscaledNow at the last touch or key, for the sleep mode
    bool IsTouched() const;                                   // a finger is on the screen
    void SetFocusedTextInput(TextInput* field);               // null: nobody gets the keys
    TextInput* FocusedTextInput() const;
    void SetPopup(Touchable* popup);  // an open list: the next finger beside it only closes it, by OnCancelled
    void Update();                    // once a frame: cancels touches of widgets that have been hidden

private:
    struct Data;
    std::unique_ptr<Data> _data;
    int _locks = 0, _answeringDepth = 0;  // _answeringDepth: how many events are being handled, one within the other
    double _lastTouch = 0;
};

}  // namespace engine
