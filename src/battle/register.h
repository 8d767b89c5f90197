#pragma once
#include "engine/game.h"

void RegisterBattle(engine::Game& game);
