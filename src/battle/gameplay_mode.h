#pragma once
#include "engine/describe.h"

// Where the hero fights. The name of a mode is part of the keys of its assets. `coming_soon` marks an entry that cannot be
// opened yet.
ENUM(GameplayMode, campaign, gold_dungeon, gem_dungeon, relic_dungeon, trait_dungeon, ring_dungeon, event_angry_giant, mine, world_land,
    coming_soon = 99)

// Sent with boss_instance_id: he stands on the stage, in the campaign or in a dungeon, and his health is seen above it or below.
struct BossInstanceIdMessage {
    GameplayMode gameplayMode = GameplayMode::campaign;
    int bossInstanceId = 0;
};
