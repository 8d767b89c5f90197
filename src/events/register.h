#pragma once
#include "engine/game.h"

void RegisterEvents(engine::Game& game);
