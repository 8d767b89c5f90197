#pragma once
#include "engine/game.h"

void RegisterZodiac(engine::Game& game);
