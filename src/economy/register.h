#pragma once
#include "engine/game.h"

// Registers the player's money, stats and effects: their services, records and tables.
void RegisterEconomy(engine::Game& game);
