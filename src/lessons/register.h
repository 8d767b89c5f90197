#pragma once
#include <string_view>

#include "engine/game.h"

void RegisterLessons(engine::Game& game);

// Leaves out the story and all lessons: the game begins with the first fight. `because` is written to the log.
void LeaveOutLessons(std::string_view because);
