#pragma once
#include "engine/game.h"

void RegisterStart(engine::Game& game);
