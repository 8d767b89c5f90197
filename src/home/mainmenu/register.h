#pragma once
#include "engine/game.h"

// The home screen and all that belongs to it, the fight's displays among them.
void RegisterMainMenu(engine::Game& game);
