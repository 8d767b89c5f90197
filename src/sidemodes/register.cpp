#include "sidemodes/register.h"

void RegisterSideModes(engine::Game&) {}
