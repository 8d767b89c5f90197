#pragma once
#include "battle/gameplay_mode.h"
#include "foundation/ui/ui_service.h"
#include "home/mainmenu/skill_bar.h"
#include "uikit/purse.h"
#include "uikit/tutorial_hand.h"

// The widgets that are visible over every page and in every mode: money, the skills of the fight, the game's speed.
class ActivityHubMainMenu : public Activity {
public:
    Task<> Initialize(Args args) override;
    // Where the counters of gold and gems are on the screen: coins and gems fly there.
    static engine::Vec2 GoldPosition();
    static engine::Vec2 GemCounterPosition();
    void ShowTutorialHand() { handTutorial->PointAt(*settingIcon, TutorialHandDirection::left_up); }
    void ShowTutorialHandAtExpand() { ShowTutorialHand(); }
    void ShowTutorialHandAtX2Speed() { handTutorial->PointAt(*x2SpeedBtn, TutorialHandDirection::left_down); }
    void HideTutorialHand() { handTutorial->Hide(); }

    Ref<MainCurrencyUI> currencyUI;
    Ref<SkillBar> skills;
    Ref<Object> mainQuestUI;  // shows the present main quest
    Ref<Object> goldTransform, gemTransform, settingIcon, x2SpeedBtn;
    Ref<TutorialHand> handTutorial;
    // The skills' sockets, the button for double speed and the slip of the main quest. The message turn_off_hub_ui hides them for good.
    std::vector<Ref<Object>> objectTurnOffs;
    DESCRIBE(ActivityHubMainMenu, currencyUI, skills, (mainQuestUI, Optional), goldTransform, gemTransform, settingIcon, x2SpeedBtn,
        handTutorial, (objectTurnOffs, Optional))

protected:
    void Created() override;
};
