#pragma once
#include "engine/game.h"

void RegisterEconomy(engine::Game& game);
