#pragma once
#include "engine/describe.h"

// The doors of the house.
ENUM(ExpeditionType, tower, alchemy, mine, world_land, zodiac)
