#pragma once
// Sets up a game and opens its start scene. Players, tests and tools all begin a game with these functions.
#include <string_view>

#include "engine/game.h"

// Brings all subsystems into a game: their components, tables and steps of the start. Each has a register.h of its own. The story and
// the lessons are among them; whoever leaves them out says why.
void RegisterGame(engine::Game& game, std::string_view withoutLessonsBecause = {});

// Opens the start scene: from there on the game goes by itself until the player can play (MessageId::can_play_game).
void BeginGame(engine::Game& game);
