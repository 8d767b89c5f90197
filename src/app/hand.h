#pragma once
// Plays the game by hand, for scripts and tests: finds widgets by name, taps, drags, reads, and lets time pass.
// A name is a view's key and the names below it: "modal_ring/enhanceBtn", "modal_ring/rings[2]/icon". The frontmost view of that
// key counts. A name without a view is looked for everywhere.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/game.h"
#include "engine/input.h"
#include "foundation/messages.h"

// Finds widgets by their names, and taps, drags and reads them as a player would.
class SimulatedHand {
public:
    SimulatedHand(engine::Game& game, std::function<void(double)> step) : _game(game), _playStep(std::move(step)) {}

    // Sets the frame rate, as on a slow or fast machine; several rates take turns, for uneven frames. Frames are never cut short then:
    // time that was played beyond what was asked for is taken off the next Play. Without this call there are sixty frames a second, and Play
    // cuts its last one short.
    void SetFrameRates(std::vector<double> framesASecond) { _frameRates = std::move(framesASecond); }

    void Play(double seconds);
    // Plays until `holds` returns true, or until the message comes. Returns false if that takes more than `seconds`, or if the game quits.
    bool PlayUntil(const std::function<bool()>& holds, double seconds);
    bool PlayUntil(MessageId message, double seconds);

    engine::Object* Find(std::string_view name) const;  // null when it is not there
    template <class T>
    T* Find(std::string_view name) const {
        engine::Object* o = Find(name);
        return o ? o->GetBelow<T>() : nullptr;
    }
    struct ReachableWidget {
        engine::Touchable* widget;
        std::string name;
    };
    std::vector<ReachableWidget> FindReachableWidgets() const;  // what a finger could touch at this moment
    bool IsShown(std::string_view name) const;
    std::string TextOf(std::string_view name) const;  // all texts of the widget, without markup, joined by blanks
    // What keeps a finger from touching the widget, in words; empty when nothing does.
    std::string WhyCannotTouch(std::string_view name) const;
    std::string WhyCannotTouch(const engine::Object& what) const;

    // Tap, Hold, Drag and Type return what went wrong, in words; empty when it worked.
    std::string Tap(std::string_view name);
    std::string Hold(std::string_view name, double seconds);
    std::string Drag(std::string_view name, engine::Vec2 by);
    // Replaces the text of a text field, or chooses the entry `text` of a drop-down list.
    std::string Type(std::string_view name, std::string_view text);
    void Back();
    void Touch(engine::InputEvent::Kind kind, engine::Vec2 at, int finger = 0);  // sends a finger's event at any place of the screen
    // Does the next thing that a new player would do: closes the tutorial's dialog, taps where its hand points, wakes the game, clears the
    // tower's fog, closes an open page, takes the reward of the main quest, calls the boss, or taps the quest to be led to where it is done.
    // Returns a description of the step, empty if there was nothing to do. `look` gets the description before the step is done.
    std::string DoNextStep(const std::function<void(const std::string&)>& look = {});

private:
    std::string FindTowerPatch() const;
    void ScrollTo(engine::Object& what);
    std::string Press(std::string_view name, engine::Vec2& at);
    engine::Game& _game;
    double Frame();                         // plays one frame and gives its length in seconds
    void PlayFrameAfterTouch();             // plays one frame, in which the game reacts to a touch
    std::function<void(double)> _playStep;  // lets the game run on for so many seconds
    std::vector<double> _frameRates;        // frames a second at which the game is played, taking turns; empty: 60
    size_t _frameCount = 0;                 // frames played so far with _frameRates; tells whose turn it is
    double _secondsAhead = 0;               // seconds that were played beyond what was asked for, as frames are whole
};
