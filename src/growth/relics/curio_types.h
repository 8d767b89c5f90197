#pragma once
#include "engine/describe.h"

// The tiers of relics, each with a place for one that is worn.
ENUM(RelicType, None = -1, R1, R2, R3, R4, R5, R6, R7)

// The gods whose artifacts they are, each with a place for one that is worn. Each belongs to the land of the same number.
ENUM(ArtifactType, none, hephaestus, dionysus, demeter, hermes, aphrodite, apollo, artemis, athena, ares, hera, poseidon, zeus)

// What one that is worn does in a fight itself: see curio_deeds.h.
ENUM(CurioDeedType, none, casts, casts_each_wave, helps, helps_in_need, helps_later)
