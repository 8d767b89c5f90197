#pragma once
#include "engine/describe.h"

// The tiers of relics, each with a place for one that is worn.
ENUM(RelicType, None = -1, R1, R2, R3, R4, R5, R6, R7)

// The gods to whom artifacts belong. Each has a place for one equipped artifact, and belongs to the land of the same number.
ENUM(ArtifactType, none, hephaestus, dionysus, demeter, hermes, aphrodite, apollo, artemis, athena, ares, hera, poseidon, zeus)

// What the skill of an equipped relic or artifact does in a fight. Each value but `none` has a class in curio_deeds.h.
ENUM(CurioDeedType, none, casts, casts_each_wave, helps, helps_in_need, helps_later)
