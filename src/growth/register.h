#pragma once
#include "engine/game.h"

// Registers the features that strengthen the hero: talents, rings, relics, traits, boosters and the zodiac.
void RegisterGrowth(engine::Game& game);
