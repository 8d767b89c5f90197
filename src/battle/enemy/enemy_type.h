#pragma once
#include "engine/describe.h"

// The kinds of foes, as docs/foes.md introduces them. The name is part of the keys of their assets.
ENUM(EnemyType, e1, e2, e3, e4, e5, e6, e_gold_dungeon, e8, e9, e_trait_dungeon, e_angry_event, e12, e13, e14, e_relic_dungeon, e16, e17,
    e_gem_dungeon)
