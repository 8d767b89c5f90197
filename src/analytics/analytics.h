#pragma once
// The one door through which the game tells its makers what happens. Every feature sends its own events through it and owns their
// names and parameters:
//
//   Analytics::Log("tower", {{"room_type", room}, {"floor", floor}});
//
// Nothing passes while developer mode is on, and a failure here never reaches the player.
#include <functional>

#include "outside/outside.h"

struct Analytics {
    using Parameters = outside::EventLog::Parameters;
    static void Log(std::string_view event, const Parameters& parameters = {});

    // How a player is described; told before an event, when it has changed. The subsystem that knows one gives it in its Register.
    // It is asked from the first event of the start on, so it reads the player's record and no service.
    static void SetUserProperty(std::string_view name, std::function<std::string()> value);
};
