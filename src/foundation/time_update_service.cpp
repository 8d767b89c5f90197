#include "foundation/time_update_service.h"

#include <cmath>

#include "foundation/begun_days.h"
#include "foundation/messages.h"
#include "foundation/singleton.h"
#include "foundation/time_sync_service.h"

template <class T>
void TimeUpdateService::Listeners<T>::QueueChange(bool isAdd, T* listener) {
    auto* component = dynamic_cast<engine::Component*>(listener);
    queue.push_back({isAdd, {listener, component, component != nullptr}});
}

// Makes the queued changes in the order of the calls, then drops the listeners whose object is gone.
template <class T>
void TimeUpdateService::Listeners<T>::ApplyChanges() {
    const auto leave = [this](Entry& entry) {
        entry = {};
        free.push_back(static_cast<size_t>(&entry - entries.data()));
    };
    for (const Change& change : std::exchange(queue, {})) {
        const auto it = std::find_if(entries.begin(), entries.end(),
            [&](const Entry& e) { return e.listener == change.entry.listener && (!e.isComponent || e.component); });
        if (!change.isAdd && it != entries.end()) leave(*it);
        if (!change.isAdd || it != entries.end()) continue;
        if (free.empty()) free.push_back(entries.size()), entries.emplace_back();
        entries[free.back()] = change.entry;
        free.pop_back();
    }
    for (Entry& entry : entries)
        if (entry.isComponent && !entry.component) leave(entry);
}

void TimeUpdateService::RegisterUpdateRealTime(IUpdateRealTime* listener) { _realTimeListeners.QueueChange(true, listener); }
void TimeUpdateService::RemoveUpdateRealTime(IUpdateRealTime* listener) { _realTimeListeners.QueueChange(false, listener); }
void TimeUpdateService::RegisterUpdateInGameTime(IUpdateInGameTime* listener) { _inGameTimeListeners.QueueChange(true, listener); }
void TimeUpdateService::RemoveUpdateInGameTime(IUpdateInGameTime* listener) { _inGameTimeListeners.QueueChange(false, listener); }

template <class Entries, class Call>
static void Dispatch(Entries& entries, Call call) {
    for (size_t i = 0; i < entries.size(); ++i) {
        if (!entries[i].listener || (entries[i].isComponent && !entries[i].component))
            continue;  // a free place, or a listener that was destroyed during this very tick
        try {
            call(*entries[i].listener);
        } catch (...) { engine::ReportTaskError(std::current_exception()); }
    }
}

void TimeUpdateService::Created() { _lastNewDayTime = TimeService::CurrentTime(); }

void TimeUpdateService::Started() {
    Owner().survives = true;
    RealTimeLoop().Forget();
}

engine::Task<> TimeUpdateService::RealTimeLoop() {
    const engine::Game& game = GetGame();
    for (double counted = game.SecondsUnpaused();; counted += _secondsSinceLastTick) {
        co_await engine::Delay(engine::Unscaled{TimeConstant::TIME_STEP_REAL_TIME}, *this);
        _secondsSinceLastTick = static_cast<float>(std::round(game.SecondsUnpaused() - counted));
        TimeService::CheckUpdateSyncTimeServer();
        if (GetGame().Has<BegunDays>()) Singleton::Of<BegunDays>().NoteToday();
        // Compares midnight with the last tick, not with the last new day: otherwise no new day would begin for a year after a clock that
        // was a year ahead is put right.
        if (Singleton::Of<TimeSyncService>().IsClockReliable() &&
            std::exchange(_lastNewDayTime, TimeService::CurrentTime()) < TimeService::TodayMidnight())
            Pub(this, MessageId::new_day);
        _realTimeListeners.ApplyChanges();
        Dispatch(_realTimeListeners.entries, [](IUpdateRealTime& l) { l.UpdateRealTime(TimeConstant::TIME_STEP_REAL_TIME); });
    }
}

void TimeUpdateService::Frame(float) {
    if (_deltaTime < TimeConstant::TIME_STEP_IN_GAME) {
        _deltaTime += GetGame().ScaledFrameSeconds();
        return;
    }
    _inGameTimeListeners.ApplyChanges();
    Dispatch(_inGameTimeListeners.entries, [this](IUpdateInGameTime& l) { l.UpdateInGameTime(_deltaTime); });
    _deltaTime = 0;
}
