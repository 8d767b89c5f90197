#pragma once
#include <string_view>

#include "engine/game.h"

void RegisterLessons(engine::Game& game);

// The first fight begins at once, and nobody explains anything.
void LeaveOutLessons(std::string_view because);
