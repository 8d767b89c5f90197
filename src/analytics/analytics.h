#pragma once
// Reports what players do to the analytics service. Every feature reports its own events with it, and owns their names and parameters:
//
//   Analytics::Log("tower", {{"room_type", room}, {"floor", floor}});
//
// Nothing is sent while developer mode is on. Errors are only logged.
#include <functional>

#include "outside/outside.h"

struct Analytics {
    using Parameters = outside::EventLog::Parameters;
    static void Log(std::string_view event, const Parameters& parameters = {});

    // Sets the function that returns one property of the player, such as his highest stage. It is called before each event, and a value that has
    // changed is sent first. As events begin before the services exist, the function must read the player's record and no service.
    static void SetUserProperty(std::string_view name, std::function<std::string()> value);
};
