#pragma once
#include "engine/game.h"

void RegisterHeroes(engine::Game& game);
