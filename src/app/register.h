#pragma once
// Brings all subsystems into a game: their components, tables and steps of the start. Each has a register.h of its own.
#include "engine/game.h"

void RegisterGame(engine::Game& game);
