#pragma once
#include "engine/game.h"

void RegisterBoosters(engine::Game& game);
