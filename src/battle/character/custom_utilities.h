#pragma once
// Constants of the fighters, tests of whether two positions are close, and EventCallbacks: the callbacks for an event of a fighter.
#include <functional>
#include <utility>
#include <vector>

#include "engine/draw/geometry.h"

namespace CharacterConstant {
inline constexpr int ANIM_TRACK_INDEX = 1;             // the body: idle, run, attack, die
inline constexpr int ANIM_HURT_TRACK_INDEX = 2;        // the hero's flinch, played on top of the body's animation
inline constexpr float STAT_UNIT_MAX_VALUE = 1000.0f;  // each digit of a stat is below this: see BigNumber
// Fighters walk in rows, one above the other on the screen. Only this share of the real distance between two rows is drawn.
inline constexpr float DRAWN_SHARE_OF_ROW_DISTANCE = 0.32f;
}  // namespace CharacterConstant

// Tests of whether something is close to its target.
struct CustomUtilities {
    static bool IsCloseTo(engine::Vec2 input, engine::Vec2 target, float tolerance) { return (target - input).Length() <= tolerance; }
    // Whether something that flies along `directionX` has reached or passed the target, or is at most `tolerance` away from it.
    static bool IsContactedByX(float inputX, float targetX, float directionX, float tolerance) {
        if (directionX > 0 && inputX >= targetX) return true;
        if (directionX < 0 && inputX <= targetX) return true;
        return std::abs(targetX - inputX) <= tolerance;
    }
    // Whether something that flies in `startDirection` has reached or passed the target on both axes, or is at most `tolerance` away from it.
    static bool IsContacted(engine::Vec2 input, engine::Vec2 target, engine::Vec2 startDirection, float tolerance) {
        return IsContactedByX(input.x, target.x, startDirection.x, tolerance) &&
               IsContactedByX(input.y, target.y, startDirection.y, tolerance);
    }
};

// The callbacks for one event of a fighter. Each is registered under its owner's address. Owners may add and remove callbacks while the
// event is being sent.
template <class... Args>
class EventCallbacks {
public:
    using Action = std::function<void(Args...)>;
    void Add(const void* owner, Action action) { _actions.emplace_back(owner, std::move(action)); }
    void Remove(const void* owner) {
        for (auto& [who, action] : _actions)
            if (who == owner) who = nullptr, _hasRemovedActions = true;
        EraseRemovedActions();
    }
    void operator()(Args... args) {
        ++_sendDepth;
        const size_t end = _actions.size();
        for (size_t i = 0; i < end; ++i) {
            if (!_actions[i].first) continue;
            const Action action = _actions[i].second;  // the list may grow meanwhile
            action(args...);
        }
        --_sendDepth;
        EraseRemovedActions();
    }

private:
    void EraseRemovedActions() {
        if (!_hasRemovedActions || _sendDepth) return;
        std::erase_if(_actions, [](const auto& a) { return !a.first; });
        _hasRemovedActions = false;
    }
    std::vector<std::pair<const void*, Action>> _actions;  // each with its owner; null as the owner: removed
    int _sendDepth = 0;                                    // how many calls of the event are running, one within another
    bool _hasRemovedActions = false;                       // whether `_actions` still holds removed callbacks, to be erased after the event
};
