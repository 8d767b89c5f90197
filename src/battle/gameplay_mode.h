#pragma once
#include "engine/describe.h"

// Where the hero fights. The name of a mode is part of the keys of its assets. `coming_soon` marks an entry that cannot be
// opened yet.
ENUM(GameplayMode, campaign, gold_dungeon, gem_dungeon, relic_dungeon, trait_dungeon, ring_dungeon, event_angry_giant, mine, world_land,
    coming_soon = 99)

// Sent with boss_instance_id when a boss has come onto the stage, so that the mode's screen shows his health.
struct BossInstanceIdMessage {
    GameplayMode gameplayMode = GameplayMode::campaign;
    int bossInstanceId = 0;
};
