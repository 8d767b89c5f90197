// Rules for the lessons' tables: each lesson has to start, lead to its goal and end.
#include <fmt/ranges.h>

#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "home/mainmenu/expedition_type.h"
#include "lessons/lesson_kinds.h"
#include "lessons/tutorial_unlockers.h"
#include "shop/summon/gacha_config_data.h"
#include "social/quests/quest_service.h"
#include "support/game_test.h"

namespace {

using T = TutorialType;

// Whether a goal only leads the way to a page. Such a goal can't tell reliably that the player is there, so no lesson may wait for it.
bool OnlyLeadsToPage(const TutorialData& goal) {
    constexpr T guides[] = {T::open_function_main_menu, T::open_event, T::open_setting, T::open_main_sheet};
    return std::ranges::find(guides, goal.tutorialType) != std::end(guides) ||
           (goal.tutorialType == T::open_expedition_function && goal.targetId == static_cast<int>(ExpeditionType::mine));
}

// After a quest that pays the gems for a summons, this many further quests must together pay for another one. Early quests take a minute each.
constexpr int kQuestCountForNextSummons = 5;

// Whether a quest pays the gems for the summons that a lesson after it asks for, and the next quests pay as much again, for players who have spent
// the gems on something else.
bool PaysSummon(int quest) {
    const auto& price = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Gacha::GachaConfigData>().GetPricePremiumGacha();
    const auto& quests = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::MainQuestDataConfig>().quests;
    const auto paid = [&](int first, int last) {
        BigNumber sum;
        for (const QuestDataConfig& row : quests)
            for (const ResourceItem& reward : row.GetResourceItemRewards())
                if (row.id >= first && row.id <= last && reward == ResourceItem(price.moneyType, {})) sum = sum + reward.ResourceBigNumber;
        return sum;
    };
    return paid(quest, quest) >= price.GetPrice() && paid(quest + 1, quest + kQuestCountForNextSummons) >= price.GetPrice();
}

}  // namespace

TEST(LessonTables, EachLessonComesAndEnds) {
    GameTest game;
    const auto& table = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Tutorial::TutorialDataConfig>();
    const auto& kinds = Singleton::Of<LessonKinds>();
    std::vector<std::string> problems;
    std::string at;
    const auto want = [&](bool holds, const char* problem) {
        if (!holds) problems.push_back(at + ": " + problem);
    };

    for (const auto& member : engine::EnumMembers<TutorialFeatureType>()) {
        const auto lesson = static_cast<TutorialFeatureType>(member.value);
        const bool isTold = lesson == TutorialFeatureType::story;
        at = EnumName(lesson);
        want(std::ranges::count(table.unlockConditions, lesson, &TutorialUnlockConditionCsv::tutorialFeatureType) == !isTold,
            "one start row each, and none for the story");
        want(isTold == (table.GetLastStepOfTutorial(lesson) == TutorialConstant::NOT_HAVE_DATA_STEP),
            "steps for each, and none for the story");
        for (int step = 1; step <= table.GetLastStepOfTutorial(lesson); ++step)
            want(table.TryGetTutorialOfStep(lesson, step), "its steps are counted without gaps");
    }

    for (const TutorialUnlockConditionCsv& row : table.unlockConditions) {
        at = EnumName(row.tutorialFeatureType);
        bool isOpen = true;
        for (const auto& condition : row.conditions) {
            const auto unlocker = MakeTutorialUnlocker(condition.tutorialUnlockType);
            unlocker->InitData(row.tutorialFeatureType, condition);
            isOpen = isOpen && unlocker->IsFinished;
            want(condition.tutorialUnlockType != TutorialUnlockType::main_quest_claimable || row.conditions.size() == 1,
                "a quest that can be claimed is its only condition: afterwards it never holds again");
        }
        want(!isOpen, "all its conditions hold when a new player begins: it never comes");
        const auto* first = table.TryGetTutorialOfStep(row.tutorialFeatureType, 1);
        if (first && std::ranges::any_of(first->tutorialData, [](const TutorialData& goal) { return goal.tutorialType == T::summon; }))
            want(std::ranges::any_of(row.conditions,
                     [](const auto& condition) {
                         return condition.tutorialUnlockType == TutorialUnlockType::main_quest_claimed && PaysSummon(condition.targetId);
                     }),
                "no quest before it pays the summons, or none soon after when that is gone");
    }

    for (const TutorialStepCsv& step : table.tutorials) {
        at = fmt::format("{} {}", EnumName(step.tutorialFeatureType), step.stepId);
        want(std::ranges::count(step.tutorialData, true, &TutorialData::finishStep) == 1, "one goal at which the step is saved");
        bool isPast = false;
        int expected = 0;
        for (const TutorialData& goal : step.tutorialData) {
            want(goal.subStepId == ++expected, "its goals are counted without gaps");
            want(kinds.contains(goal.tutorialType), "nobody teaches this kind");
            want(!OnlyLeadsToPage(goal) || (!isPast && !goal.finishStep && goal.requireNumber == TutorialConstant::INFINITY_REQUIRE),
                "what only guides stands before the goal, and is not waited for");
            want(!goal.finishStep || goal.requireNumber > 0, "its goal can be reached");
            want(goal.extraContent.empty() || LocalizeService::GetLocalizedString(goal.extraContent) != goal.extraContent,
                "its text is missing");
            isPast = isPast || goal.finishStep;
        }
    }

    using enum TutorialFeatureType;
    constexpr TutorialFeatureType later[] = {
        skill_tutorial, pet_tutorial, item_linking_tutorial, booster_tutorial, mail_tutorial, account_linking, event_angry_giant};
    const auto canWait = [&](const TutorialUnlockConditionCsv& row) {
        return std::ranges::find(later, row.tutorialFeatureType) != std::end(later);
    };
    at = "the order";
    want(std::ranges::is_partitioned(table.unlockConditions, std::not_fn(canWait)),
        "what can be put off stands last, or it keeps the others waiting");
    EXPECT_TRUE(problems.empty()) << fmt::format("{}", fmt::join(problems, "\n"));
}
