#pragma once
// The table of the lessons. A lesson has steps, and a step has goals. The goals up to the step's main goal are active from its beginning; those
// after it follow one by one once the main goal is reached. Reaching the main goal saves the lesson's progress.
#include <algorithm>
#include <climits>
#include <string>
#include <vector>

#include "engine/describe.h"

ENUM(TutorialFeatureType, first_tutorial, story, item_tutorial, skill_tutorial, pet_tutorial, gem_dungeon_tutorial, research_learn_buff,
    tower_tutorial, relic_dungeon_tutorial, trait_dungeon_tutorial, relic_tutorial, trait_tutorial, item_linking_tutorial,
    event_angry_giant, account_linking, mine_instruction_tutorial, zodiac_tutorial, x2_speed, world_land_tutorial, artifact_tutorial,
    first_tutorial_extra, booster_tutorial, mail_tutorial)

ENUM(TutorialState, not_open, doing, done)
ENUM(TutorialTypeState, inactive, active, finish)  // the state of one goal in a lesson

// What opens a lesson. targetId is, in the order of these values: a quest, a FeatureType, a MoneyType (targetValue: how much), a quest, a lesson.
ENUM(TutorialUnlockType, main_quest_claimable = 1, feature_unlocked, enough_money, main_quest_claimed, completed_tutorial)

ENUM(TutorialType, none, claim_main_quest, enhance_stat, open_main_sheet, open_other_sheet, open_gear_inventory, equip_gear, summon,
    equip_skill, equip_pet, enter_dungeon, open_expedition_function, research_learn_buff, show_torch_tutorial, relic_find, trait_change,
    open_function_main_menu, item_linking_enhance, open_event, angry_giant_enter_battle, angry_giant_enter_shop, open_setting, open_account,
    mine_instruction, roll_zodiac, show_dialog, open_zodiac_star, world_land_equip_hero, world_land_receive_all, use_x2_speed = 30,
    buy_artifact, enhance_gear, booster, mail, open_expand_setting)

ENUM(BoardPosition, middle, top, bottom)  // where on the screen the board with the lesson's sentence is

struct TutorialConstant {
    static constexpr int DEFAULT_FIRST_STEP = 1, NOT_HAVE_DATA_STEP = 0;  // the latter: the last step of a lesson that has no steps
    static constexpr int INFINITY_REQUIRE = -1;                           // a goal that only shows the way: it is never counted as reached
};

// One goal of a lesson's step.
struct TutorialData {
    int32_t subStepId = 0;  // without gaps: the next goal has the next number
    TutorialType tutorialType = TutorialType::none;
    int32_t targetId = 0;  // a sheet, a quest, a pool …, depending on tutorialType
    int32_t requireNumber = 1;
    bool finishStep = false;   // whether this is the step's main goal: the step is saved as done when it is reached
    std::string extraContent;  // key of the sentence that the tutorial's dialog shows
    DESCRIBE(TutorialData, subStepId, tutorialType, targetId, requireNumber, finishStep, extraContent)
};

struct TutorialStepCsv {
    TutorialFeatureType tutorialFeatureType = TutorialFeatureType::first_tutorial;
    int32_t stepId = 0;
    std::vector<TutorialData> tutorialData;  // the goals of the step, in their order
    DESCRIBE(TutorialStepCsv, tutorialFeatureType, stepId, tutorialData)
};

// One condition for the start of a lesson.
struct TutorialUnlockConditionValueCsv {
    TutorialUnlockType tutorialUnlockType = TutorialUnlockType::feature_unlocked;
    int32_t targetId = 0, targetValue = 0;  // their meaning depends on the type: see TutorialUnlockType
    DESCRIBE(TutorialUnlockConditionValueCsv, tutorialUnlockType, targetId, targetValue)
};

// What has to be reached before a lesson starts.
struct TutorialUnlockConditionCsv {
    TutorialFeatureType tutorialFeatureType = TutorialFeatureType::first_tutorial;
    std::vector<TutorialUnlockConditionValueCsv> conditions;  // all of them must hold
    DESCRIBE(TutorialUnlockConditionCsv, tutorialFeatureType, conditions)
};

namespace Tutorial {

// The tables of the lessons: the steps of each, and what opens it. Of several open lessons the one that comes first in
// unlockConditions is taught.
struct TutorialDataConfig {
    std::vector<TutorialStepCsv> tutorials;
    std::vector<TutorialUnlockConditionCsv> unlockConditions;

    const TutorialStepCsv* TryGetTutorialOfStep(TutorialFeatureType feature, int step) const {
        const auto found = std::ranges::find_if(
            tutorials, [&](const TutorialStepCsv& row) { return row.tutorialFeatureType == feature && row.stepId == step; });
        return found == tutorials.end() ? nullptr : &*found;
    }
    int GetLastStepOfTutorial(TutorialFeatureType feature) const {
        int last = TutorialConstant::NOT_HAVE_DATA_STEP;
        for (const TutorialStepCsv& row : tutorials)
            if (row.tutorialFeatureType == feature) last = std::max(last, row.stepId);
        return last;
    }
    const std::vector<TutorialUnlockConditionCsv>& GetAllUnlockCondition() const { return unlockConditions; }
    DESCRIBE(TutorialDataConfig, tutorials, unlockConditions)
};

}  // namespace Tutorial
