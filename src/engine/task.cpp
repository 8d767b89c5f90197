#include "engine/task.h"

#include "engine/game.h"
#include "engine/log.h"

namespace engine {

// ---------------------------------------------------------------- lives

bool Wait::Join(Life& life, std::coroutine_handle<> task) {
    if (life._over) {
        _cancelled = true;
        return false;
    }
    _task = task;
    _life = &life;
    _next = life._first;
    _pointerToThis = &life._first;
    if (_next) _next->_pointerToThis = &_next;
    life._first = this;
    return true;
}

void Wait::RemoveFromLifeAndTimers() {
    if (_life) {
        *_pointerToThis = _next;
        if (_next) _next->_pointerToThis = _pointerToThis;
        _life = nullptr;
    }
    if (_timers) _timers->Remove(*this);
}

void Wait::Finish() {
    RemoveFromLifeAndTimers();
    _task.resume();
}

void Wait::Cancel() {
    RemoveFromLifeAndTimers();
    _cancelled = true;
    _task.resume();
}

void Life::End() {
    _over = true;
    while (_first) _first->Cancel();
}

// ---------------------------------------------------------------- clocks

void Timers::Add(Wait& wait, double due) {
    wait._timers = this;
    wait._due = due;
    wait._indexInTimers = _waits.size();
    _waits.push_back(&wait);
}

void Timers::Remove(Wait& wait) {
    _waits[wait._indexInTimers] = nullptr;
    wait._timers = nullptr;
    ++_emptyPlaces;
}

void Timers::Advance(double now) {
    _now = now;
    if (_isAdvancing) return;  // called by a task that the loop below has resumed: only the clock moves on
    _isAdvancing = true;
    const size_t end = _waits.size();
    for (size_t i = 0; i < end; ++i)
        if (Wait* w = _waits[i]; w && w->_due <= now + 1e-9) w->Finish();
    _isAdvancing = false;
    if (!_emptyPlaces) return;
    size_t to = 0;
    for (Wait* w : _waits)
        if (w) {
            w->_indexInTimers = to;
            _waits[to++] = w;
        }
    _waits.resize(to);
    _emptyPlaces = 0;
}

bool TimeWait::await_suspend(std::coroutine_handle<> task) {
    if (!wait.Join(*life, task)) return false;
    timers->Add(wait, due);
    return true;
}

// A wait without a length is finished at once, unless its life is over: then it has to throw Cancelled.
static TimeWait Make(Timers& timers, double seconds, Life& life) {
    const bool waits = seconds > 0 || life.IsOver();
    return TimeWait{waits ? &timers : nullptr, timers.Now() + seconds, &life};
}

TimeWait Delay(Scaled time, Life& life) { return Make(Game::Current()._worldTimers, time.seconds, life); }
TimeWait Delay(Unscaled time, Life& life) { return Make(Game::Current()._realTimers, time.seconds, life); }
TimeWait Delay(UnscaledSecondsWhileRunning time, Life& life) { return Make(Game::Current()._pausableTimers, time.seconds, life); }
TimeWait Frames(int count, Life& life) { return Make(Game::Current()._frameTimers, count, life); }
TimeWait NextFrame(Life& life) { return Frames(1, life); }
TimeWait Delay(Scaled time, Component& component) { return Delay(time, component.WhileShown()); }
TimeWait Delay(Unscaled time, Component& component) { return Delay(time, component.WhileShown()); }
TimeWait Frames(int count, Component& component) { return Frames(count, component.WhileShown()); }
TimeWait NextFrame(Component& component) { return Frames(1, component.WhileShown()); }

// ---------------------------------------------------------------- tasks

void ReportTaskError(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const Cancelled&) {
    } catch (const std::exception& e) { LogError("{}", e.what()); } catch (...) {
        LogError("an unknown error ended a task");
    }
}

Task<> All(std::vector<Task<>> tasks) {
    std::exception_ptr first;
    for (Task<>& task : tasks) {
        try {
            co_await task;
        } catch (...) {
            if (!first) first = std::current_exception();
        }
    }
    if (first) std::rethrow_exception(first);
}

}  // namespace engine
