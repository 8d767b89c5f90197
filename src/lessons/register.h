#pragma once
#include "engine/game.h"

void RegisterLessons(engine::Game& game);

// Tells a new player the story, and teaches him. Without it his first fight begins at once, and nobody explains anything: so the tools
// and most tests play.
void TeachPlayers();
