#pragma once
#include "engine/describe.h"

// The places to which the expedition page has doors.
ENUM(ExpeditionType, tower, alchemy, mine, world_land, zodiac)
