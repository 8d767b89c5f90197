#pragma once
// The tables of the letter event: its letters, and the prizes of its box.
#include "economy/resource_item.h"

ENUM(EnumLetter, A, E, F, I, L, N, O, R, S, T)

// A prize that the player can draw from the box of the letter event.
struct ItemGachaConfig {
    int32_t id = 0;
    std::vector<ResourceItemCsv2> rewards;  // a draw gives only the first
    int32_t numberInPool = 0;               // how many of the prize are in the box each season
    DESCRIBE(ItemGachaConfig, id, rewards, numberInPool)
};

// A letter of the alphabet that the player can collect.
struct LetterConfig {
    int32_t id = 0;  // the letter's picture is letter_<id>
    EnumLetter letter = EnumLetter::A;
    DESCRIBE(LetterConfig, id, letter)
};

// How many letters of the alphabet a won dungeon may drop.
struct EventLetterConstantConfig {
    int32_t minDropNumberLetter = 0, maxDropNumberLetter = 0;  // in one fight
    DESCRIBE(EventLetterConstantConfig, minDropNumberLetter, maxDropNumberLetter)
};

namespace EventLetter::Model::DataCsv {

// The tables of the event in which the player collects letters of the alphabet.
struct EventLetterConfigData {
    std::vector<ItemGachaConfig> prizes;
    std::vector<LetterConfig> letters;
    std::vector<EventLetterConstantConfig> constants;
    engine::Dictionary<int32_t, ItemGachaConfig> itemGachaConfigs;  // the prizes, by their id
    engine::Dictionary<int32_t, LetterConfig> letterConfigs;
    EventLetterConstantConfig constantConfig;
    int maxNumberGacha = 0;  // how many prizes the full box has
    void Convert();          // called after loading: fills the maps from the rows
    DESCRIBE(EventLetterConfigData, prizes, letters, constants)
};

}  // namespace EventLetter::Model::DataCsv
