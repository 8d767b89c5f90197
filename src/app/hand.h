#pragma once
// Plays the game by hand, for scripts and tests: finds widgets by name, taps, drags, reads, and lets time pass.
// A name is a view's key and the names below it: "modal_ring/_enhanceButton", "modal_ring/_rings[2]/_icon". The frontmost view of that
// key counts. A name without a view is looked for everywhere.
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/game.h"
#include "engine/input.h"
#include "foundation/messages.h"

class Hand {
public:
    Hand(engine::Game& game, std::function<void(double)> step) : _game(game), _step(std::move(step)) {}

    // So many frames a second, as a slow or fast machine has them; several numbers for uneven ones, again and again. Then all frames are
    // whole, and the hand itself is as fast as ever. Otherwise there are sixty, and the last one ends where the time does.
    void SetPace(std::vector<double> framesASecond) { _pace = std::move(framesASecond); }

    void Play(double seconds);
    bool PlayUntil(const std::function<bool()>& holds, double seconds);
    bool PlayUntil(MessageId message, double seconds);

    engine::Object* Find(std::string_view name) const;  // null when it is not there
    template <class T>
    T* Find(std::string_view name) const {
        engine::Object* o = Find(name);
        return o ? o->GetBelow<T>() : nullptr;
    }
    struct Reachable {
        engine::Touchable* widget;
        std::string name;
    };
    std::vector<Reachable> AllReachable() const;  // what a finger could touch at this moment
    bool IsShown(std::string_view name) const;
    std::string TextOf(std::string_view name) const;  // all that is written there, without markup; lines joined by a blank
    // What keeps a finger from touching it; empty when nothing does.
    std::string Obstacle(std::string_view name) const;
    std::string Obstacle(const engine::Object& what) const;

    // Each gives what went wrong, empty when it worked.
    std::string Tap(std::string_view name);
    std::string Hold(std::string_view name, double seconds);
    std::string Drag(std::string_view name, engine::Vec2 by);
    std::string Type(
        std::string_view name, std::string_view text);  // into a field, in place of what stood there; or the choice from a list
    void Back();
    void Touch(engine::InputEvent::Kind kind, engine::Vec2 at, int finger = 0);  // anywhere, whatever lies there
    // Does one thing as a new player who does what he is shown: listens to the prompter, taps where the hand points, puts away what lies
    // over it. Gives what that was; `look` gets it before it happens.
    std::string Follow(const std::function<void(const std::string&)>& look = {});

private:
    void ScrollTo(engine::Object& what);
    std::string Press(std::string_view name, engine::Vec2& at);
    engine::Game& _game;
    double Frame();      // one, and how long it was
    void LetItAnswer();  // one, at least
    std::function<void(double)> _step;
    std::vector<double> _pace;
    size_t _frames = 0;
    double _ahead = 0;  // whole frames have passed so much more than was asked for
};
