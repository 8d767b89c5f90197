#pragma once
// The tables that name the sprites of heroes, items, rewards and the like.
#include <string>
#include <vector>

#include "engine/describe.h"

namespace Utils {

// Names the sprite that a lookup finds. "{0}" in it is replaced by the lookup's first argument, such as an id.
struct SpriteLookupCsv {
    std::string lookup, sprite, atlas;  // lookup: the name by which the code asks for the sprite, such as "skill_circle"
    bool lowerCase = false;             // whether the sprite's name is put into lower case after {0} has been replaced
    DESCRIBE(SpriteLookupCsv, lookup, sprite, atlas, lowerCase)
};

// Names the lookup that finds the picture of a kind of reward. Its argument is the reward's id or, with byKind, the name of the kind.
struct RewardIconCsv {
    std::string resourceType, lookup;
    bool byKind = false;  // true: the lookup gets the name of the kind; false: the reward's id
    DESCRIBE(RewardIconCsv, resourceType, lookup, byKind)
};

// Tells which sprite shows which value or reward.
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
