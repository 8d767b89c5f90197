#pragma once
#include "engine/game.h"

void RegisterShop(engine::Game& game);
void RegisterMembersGift();  // call this after all features with daily rewards: the members' gift opens after theirs
