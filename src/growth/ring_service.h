#pragma once
#include <optional>

#include "foundation/rarity_enum.h"

struct PlayerRing {
    int RingSkillId = -1, Star = 0, Level = 0;
    RarityEnum Rarity = RarityEnum::none;
};

// The rings that come out of the ring dungeon. There are none yet.
class RingService {
public:
    void Initialize() {}
    std::optional<PlayerRing> GetEquippingRing() { return {}; }
};
