#pragma once
#include "engine/game.h"

void RegisterShop(engine::Game& game);
void RegisterMembersGift();  // the members' daily gift, shown after all others: call this when they are registered
