#pragma once
// The one door through which the game tells its makers what happens. Every feature sends its own events through it and owns their
// names and parameters:
//
//   Analytics::Log("tower", {{"room_type", room}, {"floor", floor}});
//
// Nothing passes while developer mode is on, and a failure here never reaches the player.
#include "outside/outside.h"

struct Analytics {
    using Parameters = outside::EventLog::Parameters;
    static void Log(std::string_view event, const Parameters& parameters = {});
};
