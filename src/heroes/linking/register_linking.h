#pragma once
#include "engine/game.h"

// Registers the item sets: the things that give a bonus together.
void RegisterLinking(engine::Game& game);
