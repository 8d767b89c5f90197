#pragma once
#include "engine/game.h"

void RegisterShop(engine::Game& game);
void RegisterMembersGift();  // the last present of a morning: call it when all others are registered
