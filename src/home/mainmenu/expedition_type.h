#pragma once
#include "engine/describe.h"

// The features that the expedition page opens.
ENUM(ExpeditionType, tower, alchemy, mine, world_land, zodiac)
