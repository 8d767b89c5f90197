#pragma once
#include "engine/game.h"

void RegisterTalents(engine::Game& game);
