#pragma once
// How the files of numbers write what is given: "money/gem*300", "hero/108*1", "gacha_chest/0*6".
#include <fmt/format.h>

#include "balance.h"
#include "economy/money_type.h"
#include "economy/resource_item.h"

struct Reward {
    std::string kind, which;
    int amount = 1;
    explicit Reward(const std::string& word) {
        const size_t slash = word.find('/'), star = word.find('*');
        kind = word.substr(0, std::min(slash, star));
        if (slash != word.npos) which = word.substr(slash + 1, star == word.npos ? star : star - slash - 1);
        if (star != word.npos) amount = std::stoi(word.substr(star + 1));
        if (!engine::EnumValue<ResourceType>(kind)) Fail("there is no kind of reward called \"" + kind + "\"");
    }
    int Id() const {
        if (which.empty()) return -1;
        const auto money = engine::EnumValue<MoneyType>(which);
        return money ? static_cast<int>(*money) : std::stoi(which);
    }
    std::string Cells() const { return fmt::format("{},{},{}", kind, Id(), amount); }
    // In gems, one of it, as shop.txt says.
    double Worth(const Numbers& shop) const { return shop.Number("worth " + kind + (kind == "money" ? "/" + which : "")); }
};
