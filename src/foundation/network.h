#pragma once
// Asks a server whether the internet can be reached. UtilityGame::CheckInternetConnection only asks the device whether it has a network.
#include <functional>
#include <memory>

#include "engine/game.h"
#include "engine/task.h"

struct CheckInternet {
    static constexpr const char* URL = "https://probe.lampfolk.local/";
    static engine::Task<bool> CheckHaveInternet();  // answers within two seconds of game time; never throws
};

template <class Time>
engine::Task<> EndLifeAfter(Time time, std::shared_ptr<engine::Life> requestLife) {
    struct End {  // ends `requestLife` in its destructor, and so even if the game ends during the delay
        std::shared_ptr<engine::Life> requestLife;
        ~End() { requestLife->End(); }
    } const end{std::move(requestLife)};
    co_await engine::Delay(time, engine::Game::Current().Forever());
}

// Returns what `ask` returns, or `none` if that takes longer than `time`: `ask` is cancelled then by the end of the Life that it was given. For
// requests to servers, which may never answer.
template <class T, class Time>
engine::Task<T> AnswerWithin(Time time, std::function<engine::Task<T>(engine::Life&)> ask, T none) {
    const auto requestLife = std::make_shared<engine::Life>(nullptr);
    EndLifeAfter(time, requestLife).Forget();
    try {
        co_return co_await ask(*requestLife);
    } catch (const engine::Cancelled&) {
        if (engine::Game::Current().Forever().IsOver()) throw;
    }
    co_return none;
}
