#pragma once
// Calls its listeners at regular ticks: once a second of real time, or about every quarter of a second of game time.
#include <vector>

#include "engine/object.h"
#include "engine/time.h"

class IUpdateRealTime {
public:
    virtual ~IUpdateRealTime() = default;
    virtual void UpdateRealTime(float dt) = 0;  // always 1.0, however late the tick comes
};

class IUpdateInGameTime {
public:
    virtual ~IUpdateInGameTime() = default;
    virtual void UpdateInGameTime(float dt) = 0;  // dt: seconds of game time since the last call, 0.25 or a little more
};

// Reached with SingleBehaviour::Of<TimeUpdateService>(). Registering and removing take effect at the next tick, so a listener may do both
// while it is called. A listener that is a component is removed together with its object; any other must remove itself before it is destroyed.
class TimeUpdateService : public engine::Component {
public:
    void RegisterUpdateRealTime(IUpdateRealTime* listener);
    void RemoveUpdateRealTime(IUpdateRealTime* listener);
    void RegisterUpdateInGameTime(IUpdateInGameTime* listener);
    void RemoveUpdateInGameTime(IUpdateInGameTime* listener);
    // Whole seconds for which the game has run since the last tick: more than one if the tick was late. Things that last for some time of
    // play, such as boosters, count these seconds.
    float SecondsSinceLastTick() const { return _secondsSinceLastTick; }

protected:
    void Created() override;
    void Started() override;
    void Frame(float seconds) override;

private:
    template <class T>
    struct Listeners {
        struct Entry {
            T* listener = nullptr;
            engine::Ref<engine::Component> component;
            bool isComponent = false;  // if so, the listener is dropped once `component` is null, as its object is gone
        };
        struct Change {
            bool isAdd;
            Entry entry;
        };
        std::vector<Change> queue;
        std::vector<Entry> entries;  // the listeners, and free entries that can be used again
        std::vector<size_t> free;    // indices of entries without a listener; the last one is used first
        void QueueChange(bool isAdd, T* listener);
        void ApplyChanges();  // adds and removes the listeners that wait in `queue`
    };
    engine::Task<> RealTimeLoop();  // calls the real-time listeners every second, and announces new days
    Listeners<IUpdateRealTime> _realTimeListeners;
    Listeners<IUpdateInGameTime> _inGameTimeListeners;
    engine::DateTime _lastNewDayTime;  // time of the last tick at which the clock was reliable
    float _secondsSinceLastTick = 1;
    float _deltaTime = 0;  // seconds of game time since the last tick of game time
};
