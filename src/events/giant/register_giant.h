#pragma once
#include "engine/game.h"

void RegisterGiant(engine::Game& game);
