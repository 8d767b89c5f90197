#include "engine/task.h"

#include "engine/game.h"
#include "engine/log.h"

namespace engine {

// ---------------------------------------------------------------- lives

bool Wait::Join(Life& life, std::coroutine_handle<> task) {
    if (life.over_) {
        cancelled_ = true;
        return false;
    }
    task_ = task;
    life_ = &life;
    next_ = life.first_;
    link_ = &life.first_;
    if (next_) next_->link_ = &next_;
    life.first_ = this;
    return true;
}

void Wait::Leave() {
    if (life_) {
        *link_ = next_;
        if (next_) next_->link_ = link_;
        life_ = nullptr;
    }
    if (timers_) timers_->Remove(*this);
}

void Wait::Finish() {
    Leave();
    task_.resume();
}

void Wait::Cancel() {
    Leave();
    cancelled_ = true;
    task_.resume();
}

void Life::End() {
    over_ = true;
    while (first_) first_->Cancel();
}

// ---------------------------------------------------------------- clocks

void Timers::Add(Wait& wait, double due) {
    wait.timers_ = this;
    wait.due_ = due;
    wait.place_ = waits_.size();
    waits_.push_back(&wait);
}

void Timers::Remove(Wait& wait) {
    waits_[wait.place_] = nullptr;
    wait.timers_ = nullptr;
    ++holes_;
}

void Timers::Advance(double now) {
    now_ = now;
    if (walking_) return;  // a task that steps the game from inside a wait only moves the clock
    walking_ = true;
    const size_t end = waits_.size();
    for (size_t i = 0; i < end; ++i)
        if (Wait* w = waits_[i]; w && w->due_ <= now + 1e-9) w->Finish();
    walking_ = false;
    if (!holes_) return;
    size_t to = 0;
    for (Wait* w : waits_)
        if (w) {
            w->place_ = to;
            waits_[to++] = w;
        }
    waits_.resize(to);
    holes_ = 0;
}

bool TimeWait::await_suspend(std::coroutine_handle<> task) {
    if (!wait.Join(*life, task)) return false;
    timers->Add(wait, due);
    return true;
}

// Something that takes no time is finished already, unless its life is over: then the wait still says so.
static TimeWait Make(Timers& timers, double seconds, Life& life) {
    const bool waits = seconds > 0 || life.IsOver();
    return TimeWait{waits ? &timers : nullptr, timers.Now() + seconds, &life};
}

TimeWait Delay(Scaled time, Life& life) { return Make(Game::Current().worldTimers_, time.seconds, life); }
TimeWait Delay(Unscaled time, Life& life) { return Make(Game::Current().realTimers_, time.seconds, life); }
TimeWait Frames(int count, Life& life) { return Make(Game::Current().frameTimers_, count, life); }
TimeWait NextFrame(Life& life) { return Frames(1, life); }
TimeWait Delay(Scaled time, Component& component) { return Delay(time, component.Showing()); }
TimeWait Delay(Unscaled time, Component& component) { return Delay(time, component.Showing()); }
TimeWait Frames(int count, Component& component) { return Frames(count, component.Showing()); }
TimeWait NextFrame(Component& component) { return Frames(1, component.Showing()); }

// ---------------------------------------------------------------- tasks

void ReportTaskError(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const Cancelled&) {
    } catch (const std::exception& e) {
        LogError("{}", e.what());
    } catch (...) {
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
