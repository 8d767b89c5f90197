#pragma once
#include "engine/game.h"

void RegisterCampaign(engine::Game& game);
