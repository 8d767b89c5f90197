#pragma once
// Where the pictures of the game's values are.
#include <string>
#include <vector>

#include "engine/describe.h"

namespace Utils {

// "{0}" in the sprite's name is the first value asked for.
struct SpriteLookupCsv {
    std::string lookup, sprite, atlas;
    bool lowerCase = false;
    DESCRIBE(SpriteLookupCsv, lookup, sprite, atlas, lowerCase)
};

// The lookup that shows a kind of reward; with byKind it gets the kind's name in place of the id.
struct RewardIconCsv {
    std::string resourceType, lookup;
    bool byKind = false;
    DESCRIBE(RewardIconCsv, resourceType, lookup, byKind)
};

struct SpriteLookupData {
    std::vector<SpriteLookupCsv> lookups;
    std::vector<RewardIconCsv> rewards;
    DESCRIBE(SpriteLookupData, lookups, rewards)

    const SpriteLookupCsv* FindLookup(std::string_view name) const {
        for (const auto& row : lookups)
            if (row.lookup == name) return &row;
        return nullptr;
    }
    const RewardIconCsv* FindReward(std::string_view resourceType) const {
        for (const auto& row : rewards)
            if (row.resourceType == resourceType) return &row;
        return nullptr;
    }
};

}  // namespace Utils
