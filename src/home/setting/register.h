#pragma once
#include "engine/game.h"

// Registers the views, records and tables of the settings, of the player's card and of the sleep mode.
void RegisterSetting(engine::Game& game);
