#pragma once
#include "engine/game.h"

void RegisterLinking(engine::Game& game);
