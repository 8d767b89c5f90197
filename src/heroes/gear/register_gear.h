#pragma once
#include "engine/game.h"

void RegisterGear(engine::Game& game);
