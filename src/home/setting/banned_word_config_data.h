#pragma once
#include <string>
#include <vector>

#include "engine/describe.h"

namespace Setting {

struct BannedWord {
    std::string bannedWord;
    DESCRIBE(BannedWord, bannedWord)
};

// What no player's name may contain.
class BannedWordConfigData {
public:
    void Convert() {
        for (const BannedWord& row : words)
            if (!row.bannedWord.empty()) bannedWords.push_back(row.bannedWord);  // an empty one would forbid every name
    }
    std::vector<std::string> bannedWords;

private:
    std::vector<BannedWord> words;
    DESCRIBE(BannedWordConfigData, words)
};

}  // namespace Setting
