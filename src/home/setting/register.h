#pragma once
#include "engine/game.h"

void RegisterSetting(engine::Game& game);
