#pragma once
#include "engine/game.h"

void RegisterRelics(engine::Game& game);
