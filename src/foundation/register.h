#pragma once
#include "engine/game.h"

void RegisterFoundation(engine::Game& game);
