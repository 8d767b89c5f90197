#pragma once
#include "engine/game.h"

void RegisterTraits(engine::Game& game);
