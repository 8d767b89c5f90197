#pragma once
// Steps that take time, written one after the other:
//
//   Task<> Chest::Open() {
//       _lid->Play("open");
//       co_await Delay(Scaled{0.4}, *this);     // ends with this showing of the chest
//       _rewards->Show();
//   }
//
// A task starts at once and runs inside the call until its first real wait; awaiting something finished never yields.
// Every wait belongs to a life: a component's (as long as its object stays switched on) or one of your own. When that life
// ends, the wait throws Cancelled into the task. A wait tied to the whole game says Game::Current().Forever().
#include <coroutine>
#include <exception>
#include <optional>
#include <utility>
#include <vector>

#include "engine/time.h"

namespace engine {

class Component;
class Life;

// Thrown out of a wait whose life has ended. Let it pass: nobody needs to catch it.
struct Cancelled {};

// One suspended task; stands in the task's own frame, so waiting allocates nothing.
class Wait {
public:
    Wait() = default;
    Wait(const Wait&) = delete;
    ~Wait() { RemoveFromLifeAndTimers(); }
    // Lets the end of `life` cancel the wait. False if the life is over already: then the task must not be suspended.
    bool Join(Life& life, std::coroutine_handle<> task);
    void Finish();  // resumes the task
    void Cancel();  // resumes the task, which gets the exception Cancelled
    void ThrowIfCancelled() const {
        if (_cancelled) throw Cancelled();
    }

private:
    friend class Life;
    friend class Timers;
    void RemoveFromLifeAndTimers();
    Life* _life = nullptr;
    Wait* _next = nullptr;
    Wait** _pointerToThis = nullptr;  // what points to this in the list of _life's waits: its start, or the _next before
    std::coroutine_handle<> _task;
    class Timers* _timers = nullptr;
    size_t _indexInTimers = 0;
    double _due = 0;
    bool _cancelled = false;
};

// A span of time that waits can be tied to. A component may have lives of its own, `engine::Life _tutorialHandLife{this};`. They end for good when
// its object is destroyed, so that nothing the component waits for goes on after that. With null a life belongs to no component.
class Life {
public:
    explicit Life(Component* of);
    Life(const Life&) = delete;
    ~Life();
    void End();  // every wait tied to this life throws Cancelled before End returns
    void Begin() { _over = _isOwnerGone; }
    // Cancels all waits that are tied to this life, and allows new ones: for steps of which only the newest is to go on.
    Life& Restart() {
        End();
        Begin();
        return *this;
    }
    bool IsOver() const { return _over; }

private:
    friend class Wait;
    friend class Component;
    Wait* _first = nullptr;  // the newest of the waits that are tied to this life
    Component* _component;
    Life* _next = nullptr;  // the next life of the same component
    bool _over = false, _isOwnerGone = false;
};

// Keeps tasks that wait for a time, and resumes those that are due, in the order in which they came. Its clock only goes forward.
class Timers {
public:
    void Add(Wait& wait, double due);
    void Remove(Wait& wait);
    void Move(double now) { _now = now; }  // sets the clock without resuming any task
    void Advance(double now);              // resumes the tasks that are due; waits that these add are not checked before the next call
    double Now() const { return _now; }

private:
    std::vector<Wait*> _waits;
    size_t _emptyPlaces = 0;  // how many entries of _waits are null, as their waiting is over
    bool _isAdvancing = false;
    double _now = 0;
};

void ReportTaskError(std::exception_ptr error);  // logs it, unless it is Cancelled

template <class T = void>
class Task;

namespace detail {

struct TaskPromiseBase {
    std::coroutine_handle<> waiter;
    std::exception_ptr error;
    bool forgotten = false;  // whether Forget() was called: nobody will take the result

    std::suspend_never initial_suspend() noexcept { return {}; }
    // A task on which Forget() was called frees its memory at its end; any other keeps it until its result is taken.
    struct FinalAwaiter {
        bool forgotten;
        std::coroutine_handle<> waiter;
        bool await_ready() const noexcept { return forgotten; }
        std::coroutine_handle<> await_suspend(std::coroutine_handle<>) const noexcept { return waiter ? waiter : std::noop_coroutine(); }
        void await_resume() const noexcept {}
    };
    FinalAwaiter final_suspend() noexcept {
        if (forgotten && error) ReportTaskError(error);
        return {forgotten, waiter};
    }
    void unhandled_exception() { error = std::current_exception(); }
};

template <class T>
struct TaskPromise : TaskPromiseBase {
    std::optional<T> value;
    Task<T> get_return_object();
    template <class U>
    void return_value(U&& v) {
        value.emplace(std::forward<U>(v));
    }
    T TakeResult() {
        if (error) std::rethrow_exception(error);
        return std::move(*value);
    }
};

template <>
struct TaskPromise<void> : TaskPromiseBase {
    Task<void> get_return_object();
    void return_void() {}
    void TakeResult() {
        if (error) std::rethrow_exception(error);
    }
};

}  // namespace detail

// A coroutine that has already begun. Await it, or say Forget(): then it goes on alone and an error in it is logged. One awaiter at most.
template <class T>
class [[nodiscard]] Task {
public:
    using promise_type = detail::TaskPromise<T>;
    Task() = default;
    explicit Task(std::coroutine_handle<promise_type> handle) : _handle(handle) {}
    Task(Task&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
    Task& operator=(Task&& other) noexcept {
        if (this != &other) {
            Forget();
            _handle = std::exchange(other._handle, nullptr);
        }
        return *this;
    }
    ~Task() { Forget(); }

    bool IsDone() const { return !_handle || _handle.done(); }
    void Forget() {
        auto handle = std::exchange(_handle, nullptr);
        if (!handle) return;
        if (!handle.done()) {
            handle.promise().forgotten = true;
            return;
        }
        if (handle.promise().error) ReportTaskError(handle.promise().error);
        handle.destroy();
    }

    bool await_ready() const noexcept { return IsDone(); }
    void await_suspend(std::coroutine_handle<> waiter) noexcept { _handle.promise().waiter = waiter; }
    T await_resume() {
        if constexpr (std::is_void_v<T>) {
            if (!_handle) return;
        }
        auto handle = std::exchange(_handle, nullptr);
        struct Destroy {
            std::coroutine_handle<promise_type> h;
            ~Destroy() { h.destroy(); }
        } destroy{handle};
        return handle.promise().TakeResult();
    }

private:
    std::coroutine_handle<promise_type> _handle;
};

template <class T>
Task<T> detail::TaskPromise<T>::get_return_object() {
    return Task<T>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}
inline Task<void> detail::TaskPromise<void>::get_return_object() {
    return Task<void>(std::coroutine_handle<TaskPromise>::from_promise(*this));
}

// ---------------------------------------------------------------- waits

struct TimeWait {
    Timers* timers;
    double due;
    Life* life;
    Wait wait{};
    bool await_ready() const noexcept { return !timers; }
    bool await_suspend(std::coroutine_handle<> task);
    void await_resume() const { wait.ThrowIfCancelled(); }
};

TimeWait Delay(Scaled time, Life& life);
TimeWait Delay(Unscaled time, Life& life);
TimeWait Delay(UnscaledSecondsWhileRunning time, Life& life);
TimeWait NextFrame(Life& life);  // the next drawn frame
TimeWait Frames(int count, Life& life);
// These waits end with Cancelled as soon as the component's object is switched off.
TimeWait Delay(Scaled time, Component& component);
TimeWait Delay(Unscaled time, Component& component);
TimeWait NextFrame(Component& component);
TimeWait Frames(int count, Component& component);

// Something that will happen once: many may wait for it, and nobody needs to.
//   Completion<bool> answer;   co_await answer.Wait(life);   answer.Set(true);
template <class T = bool>
class Completion {
public:
    Completion() = default;
    Completion(const Completion&) = delete;
    ~Completion() {
        if (_gone) *_gone = true;
        while (auto* w = Next()) w->Cancel();
    }
    bool IsSet() const { return _value.has_value(); }
    const T& Get() const { return *_value; }
    void Reset() { _value.reset(); }
    // The first result counts.
    void Set(T value) {
        if (_value) return;
        _value = std::move(value);
        // A task that goes on may destroy this very object.
        bool gone = false;
        bool* outer = std::exchange(_gone, &gone);
        while (auto* w = gone ? nullptr : Next()) w->Finish();
        if (!gone) _gone = outer;
        else if (outer) *outer = true;
    }

    struct Awaiter {
        Completion& completion;
        Life& life;
        engine::Wait wait{};
        bool await_ready() const noexcept { return completion.IsSet(); }
        bool await_suspend(std::coroutine_handle<> task) {
            if (!wait.Join(life, task)) return false;
            completion._waits.push_back(&wait);
            return true;
        }
        T await_resume() {
            std::erase(completion._waits, &wait);
            wait.ThrowIfCancelled();
            return *completion._value;
        }
    };
    Awaiter Wait(Life& life) { return {*this, life}; }

private:
    // Takes the first wait out of the list. Only one at a time, as a task that is resumed may end the waits of others.
    engine::Wait* Next() {
        if (_waits.empty()) return nullptr;
        engine::Wait* first = _waits.front();
        _waits.erase(_waits.begin());
        return first;
    }
    bool* _gone = nullptr;
    std::vector<engine::Wait*> _waits;
    std::optional<T> _value;
};

// Ends when all tasks have ended, and then throws the first error of them, if there was one.
Task<> All(std::vector<Task<>> tasks);

}  // namespace engine
