#pragma once
#include "engine/game.h"

void RegisterGrowth(engine::Game& game);
