#pragma once
#include "engine/game.h"

// Registers the home screen and all that belongs to it, including the displays of the fight.
void RegisterMainMenu(engine::Game& game);
