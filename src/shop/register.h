#pragma once
#include "engine/game.h"

void RegisterShop(engine::Game& game);
