#pragma once
#include "engine/game.h"

void RegisterPlayerData(engine::Game& game);
