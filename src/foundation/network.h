#pragma once
// Whether there is a network: what the device says, and a real look outside.
#include <functional>
#include <memory>

#include "engine/game.h"
#include "engine/task.h"

struct CheckInternet {
    static constexpr const char* URL = "https://probe.lampfolk.local/";
    static engine::Task<bool> CheckHaveInternet();  // within two seconds of game time; never throws
};

// For questions to the outside that may never be answered: after so many seconds the asking ends, and `none` is the answer.
engine::Task<> EndAfter(double seconds, std::shared_ptr<engine::Life> asking);
template <class T>
engine::Task<T> AnswerWithin(double seconds, std::function<engine::Task<T>(engine::Life&)> ask, T none) {
    const auto asking = std::make_shared<engine::Life>();
    EndAfter(seconds, asking).Forget();
    try {
        co_return co_await ask(*asking);
    } catch (const engine::Cancelled&) {
        if (engine::Game::Current().Forever().IsOver()) throw;
    }
    co_return none;
}
