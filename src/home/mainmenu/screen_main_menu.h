#pragma once
#include "campaign/hud/campaign_level_progress_ui.h"
#include "home/mainmenu/power_ui.h"
#include "home/mainmenu/sheet_main_menu_controller.h"
#include "home/mainmenu/ui_stat_row_element.h"
#include "uikit/feature_type.h"

// The home screen over the running fight: the stage, the list on which gold makes the hero stronger, the bar to all other places
// and the buttons beside the stage. A feature that the player has not opened, or that has no page yet, has no button.
class ScreenMainMenu : public Screen {
public:
    static ScreenMainMenu* FindOpen();  // none before the game has opened it
    static bool HandleBackKey();        // handles the back key when no view is left to close; false: it had nothing to do

    Task<> Initialize(Args args) override;
    // Returns to the home screen. True if a sheet was open.
    bool CloseAllSheet() { return _sheetMainMenuController->CloseAllSheet(); }
    Task<> InitRows();  // fills the rows of the stats, in their present order

    // Show and hide the tutorial's hand at a stat's row or at a feature's button, to lead the player there.
    Task<> ShowTutorialEnhanceStat(EnhanceStatType statType, float timeOff);
    void HideTutorialEnhanceStat() { tutorialHandForEnhanceStat->Hide(); }
    Task<> ShowTutorialOpenFunction(FeatureType featureType);  // points the hand at the feature's button
    void HideTutorialOpenFunction() { handTutorial->Hide(); }

    void OnClickIdleRewardBtn();   // opens the page that pays the idle reward, and hides the idle chest's button
    void OnNewFeatureUnlocked();   // shows the buttons beside the stage whose features are open, and hides the others
    void SetFirstAdBonusButton();  // shows the button until the player owns the bonus hero

    Ref<ActivityContainerChild> _activityContainer;
    Ref<SheetMainMenuController> _sheetMainMenuController;
    Ref<CampaignLevelProgressUi> _levelProgressUi;
    Ref<UI::Model::PowerUI> _powerUI;
    Ref<ScrollView> statScroll;
    std::vector<Ref<UiStatRowElement>> _statRowElements;
    Ref<TutorialHand> tutorialHandForEnhanceStat, handTutorial;
    // firstAdBtn: opens the page with the bonus for the first ad.
    Ref<Button> idleRewardBtn, rouletteBtn, membershipBtn, firstAdBtn, itemLinkingBtn, dailyQuestBtn, diaryBtn, eventsBtn, boosterBtn,
        leaderboardBtn;
    Ref<Object> hubUI;  // the buttons and bars of the home screen; the message turn_off_hub_ui hides them for good
    DESCRIBE(ScreenMainMenu, _activityContainer, _sheetMainMenuController, _levelProgressUi, _powerUI, statScroll, _statRowElements,
        tutorialHandForEnhanceStat, handTutorial, idleRewardBtn, rouletteBtn, membershipBtn, firstAdBtn, itemLinkingBtn, dailyQuestBtn,
        diaryBtn, eventsBtn, boosterBtn, leaderboardBtn, hubUI)

protected:
    void Created() override;
    void Enabled() override;

private:
    static constexpr float IDLE_TIME_CHECK = 10;  // seconds between two looks at the idle chest
    struct SideButton;
    std::vector<SideButton> SideButtons();
    void Subscribe();
    Task<> InitializeUI();             // opens the views for the ad bubble, the rise of power and falling gold
    Task<> ShowActivityHubMainMenu();  // opens activity_hub_main_menu and activity_expand_setting over this screen
    Task<> CountTime();                // updates the idle chest's button every IDLE_TIME_CHECK seconds
    // Whether the idle chest is full, or has gone on filling while the player was away and was not opened since.
    bool ShouldChestWobble() const;
    Task<> WobbleChest();  // shakes the idle chest's button every few seconds while ShouldChestWobble() is true
    // Shows the short scene in which hero and boss face each other before their fight.
    void ShowBossFight(const FightBossMessage& message);
    bool _hasChestNews = false;        // whether the player has been away and has not opened the idle chest since
    double _lastChestTime = 0;         // seconds for which the idle chest had been filling at the last look
    engine::Life _statHandLife{this};  // ends when the tutorial's hand is shown at another stat
};
