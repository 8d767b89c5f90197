// Writes the tables of the lessons: what opens them, and their steps.
#include <fmt/format.h>

#include "balance.h"
#include "battle/gameplay_mode.h"
#include "economy/gacha_type.h"
#include "economy/money_type.h"
#include "economy/stat_type.h"
#include "foundation/view_types.h"
#include "heroes/gear/player_gear_collection.h"
#include "home/mainmenu/expedition_type.h"
#include "playerdata/schedule/event_time.h"
#include "uikit/feature_type.h"
#include "uikit/tutorial_data.h"

namespace {

using Row = NumbersFile::Row;
using enum TutorialType;

// The number of E's constant that is called `word`. Ends the program if there is none.
template <class E>
int EnumNumber(const std::string& word) {
    const auto value = engine::EnumValue<E>(word);
    if (!value) Fail("lessons.txt: there is no \"" + word + "\" to lead to");
    return static_cast<int>(*value);
}

// The target id of a lesson's goal of this kind, which lessons.txt gives as a word.
int TargetOf(TutorialType kind, const std::string& word) {
    switch (kind) {
        case enhance_stat: return EnumNumber<EnhanceStatType>(word);
        case open_main_sheet:
        case open_other_sheet: return EnumNumber<SheetType>(word);
        case open_gear_inventory:
        case equip_gear:
        case enhance_gear: return EnumNumber<GearType>(word);
        case summon: return EnumNumber<GachaType>(word);
        case enter_dungeon: return EnumNumber<GameplayMode>(word);
        case open_expedition_function: return EnumNumber<ExpeditionType>(word);
        case open_function_main_menu: return EnumNumber<FeatureType>(word);
        case open_event: return EnumNumber<EventType>(word);
        case show_dialog: return EnumNumber<BoardPosition>(word);
        default: return ParseInteger(word);
    }
}

// The target id of a condition of this kind, which lessons.txt gives as a word.
int TargetOf(TutorialUnlockType kind, const std::string& word) {
    switch (kind) {
        case TutorialUnlockType::feature_unlocked: return EnumNumber<FeatureType>(word);
        case TutorialUnlockType::enough_money: return EnumNumber<MoneyType>(word);
        case TutorialUnlockType::completed_tutorial: return EnumNumber<TutorialFeatureType>(word);
        default: return ParseInteger(word);
    }
}

const TableWriter lessons("lessons", [](const NumbersFile& numbers) {
    Table steps("Tutorial.TutorialDataConfig", "tutorials"), starts("Tutorial.TutorialDataConfig", "unlockConditions");
    steps << "tutorialFeatureType,stepId,tutorialData.subStepId,tutorialData.tutorialType,tutorialData.targetId,tutorialData.requireNumber,"
             "tutorialData.finishStep,tutorialData.extraContent\n";
    starts << "tutorialFeatureType,conditions.tutorialUnlockType,conditions.targetId,conditions.targetValue\n";
    std::string lesson, first;
    int step = 0, goal = 0;
    for (const Row& row : numbers.Rows()) {
        const auto word = [&row](size_t i) { return i < row.size() ? row[i] : std::string(); };
        if (row[0] == "lesson") lesson = first = word(1), step = 0;
        if (row[0] == "when") {
            const auto kind = static_cast<TutorialUnlockType>(EnumNumber<TutorialUnlockType>(word(1)));
            starts << fmt::format(
                "{},{},{},{}\n", std::exchange(first, ""), word(1), TargetOf(kind, word(2)), row.size() > 3 ? row[3] : "0");
        }
        if (row[0] == "step") ++step, goal = 0;
        if (row[0] == "lead" || row[0] == "goal" || row[0] == "then") {
            const auto kind = static_cast<TutorialType>(EnumNumber<TutorialType>(word(1)));
            const bool isCounted = row[0] != "lead";
            const std::string says = row.size() > 3 && !std::isdigit(static_cast<unsigned char>(row.back()[0])) ? row.back() : "";
            const std::string often = row.size() > 3 && says.empty() ? row[3]
                                      : isCounted                    ? "1"
                                                                     : std::to_string(TutorialConstant::INFINITY_REQUIRE);
            steps << fmt::format("{},{},{},{},{},{},{},{}\n", goal ? "" : lesson, goal ? "" : std::to_string(step), goal + 1, word(1),
                TargetOf(kind, word(2)), often, row[0] == "goal" ? "true" : "false", says);
            ++goal;
        }
    }
});

}  // namespace
