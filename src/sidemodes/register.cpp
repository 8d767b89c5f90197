#include "sidemodes/register.h"

#include "sidemodes/land/register_land.h"

void RegisterSideModes(engine::Game& game) { RegisterLand(game); }
