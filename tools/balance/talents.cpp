// The trees of talents: mastery, ascension and research.
#include <cmath>

#include <fmt/format.h>

#include "balance.h"
#include "economy/effect_data.h"

namespace {

struct TreeNode {
    int id, levels;
    double place;  // in its row, in nodes from the middle
    int children = 0;
};

void WriteTree(const NumbersFile& numbers, const std::string& type, const std::string& tree) {
    const auto number = [&](const char* what) { return numbers.Number(tree + " " + what); };
    const std::string price =
        fmt::format("{},{},{},{}", number("cost"), number("cost more"), number("minutes") * 60, number("minutes more") * 60);
    auto table = Table(type, tree);
    table << "id,levelMax,horizontalLine,cost,costUp,time,timeUp,effectType,effectValue,enhanceEffectValue,effectCalculation,effectTarget,"
             "effectTargetId,"
             "buffIdRequires.requireBuffId,buffIdRequires.requireBuffIdLevel\n";
    std::vector<TreeNode> before, row;
    int line = 0;
    for (const NumbersFile::Row& words : numbers.Rows()) {
        if (words[0] != "row" || words[1] != tree) continue;
        ++line;
        const size_t count = words.size() - 2;
        for (size_t i = 0; i < count; ++i) {
            const NumbersFile::Row gives = numbers.Words("gives " + tree + " " + words[i + 2]);
            if (gives.size() < 4) Fail("nothing says what \"" + words[i + 2] + "\" gives in the tree of " + tree);
            const auto& [effect, stat, amount, levels] = std::tie(gives[0], gives[1], gives[2], gives[3]);
            if (!engine::EnumValue<EffectType>(effect)) Fail("there is no effect \"" + effect + "\"");
            const auto target = engine::EnumValue<StatType>(stat);
            if (!target && stat != "-") Fail("there is no stat \"" + stat + "\"");
            const bool isShare = amount.ends_with('%');
            const double number = ParseNumber(amount), value = isShare ? std::abs(number) / 100 : number;
            const char* calculation = !isShare ? "add" : number < 0 ? "multiply_sub" : "multiply_add";
            const bool isEndless = levels == "endless";
            const int id = line * 10 + static_cast<int>(i) + 1;
            const double place = static_cast<double>(i) - static_cast<double>(count - 1) / 2;
            TreeNode* on = nullptr;  // the node above on which this one hangs: the nearest, and of two the one with fewer children
            const auto far = [place](const TreeNode& node) { return std::abs(node.place - place) + 0.01 * node.children; };
            for (TreeNode& node : before)
                if (!on || far(node) < far(*on)) on = &node;
            if (on) ++on->children;
            table << fmt::format("{},{},{},{},{},{:.4g},{:.4g},{},hero,{},{}\n", id, isEndless ? "-1" : levels, line, price, effect, value,
                value, calculation, target ? static_cast<int>(*target) : 0, on ? fmt::format("{},{}", on->id, on->levels) : ",");
            if (!isEndless) row.push_back({id, ParseInteger(levels), place});
        }
        before = std::exchange(row, {});
    }
}

const TableWriter talents("talents", [](const NumbersFile& numbers) {
    WriteTree(numbers, "Mastery.MasteryConfigData", "mastery");
    WriteTree(numbers, "Mastery.MasteryConfigData", "ascension");
    WriteTree(numbers, "Research.ResearchConfigData", "research");
    Table("Research.ResearchConfigData", "values")
        << fmt::format("name,value\ncostPerMinute,{}\ntimeWatchAdsPerDay,{}\nminutesReduceByWatchAd,{}\n", numbers.Number("gems a minute"),
               numbers.Number("ads a day"), numbers.Number("ad minutes"));
});

}  // namespace
