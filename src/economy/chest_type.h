#pragma once
#include "engine/describe.h"

// The ids of the two kinds of chests among rewards; the names are those of their pictures.
ENUM(GachaChestType, summon, large, mega, special)
ENUM(MiniGameChestType, wooden, silver, golden)
