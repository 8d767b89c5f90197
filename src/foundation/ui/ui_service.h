#pragma once
// Opens and closes views by their keys for every part of the game, answers the back key, and shows short messages to the player.
#include <string>
#include <string_view>
#include <vector>

#include "foundation/ui/navigator.h"
#include "foundation/view_types.h"

class BigNumber;
struct ResourceItem;

// The layers, from the back to the front as they stand in assets/views/foundation/ui/navigator.xml.
struct UiConstant {
    static constexpr const char* Screens = "Screens";
    static constexpr const char* ActivitiesHub = "ActivitiesHub";  // the layer for the main menu's buttons, behind all modals
    static constexpr const char* Modals = "Modals";
    static constexpr const char* Activities = "Activities";      // the layer for most activities, in front of the modals
    static constexpr const char* ModalPreview = "ModalPreview";  // the layer for modals in front of other modals and activities
    // The layer for the tutorial's dialogs, and for the page that demands a newer version.
    static constexpr const char* ActivityTutorial = "ActivityTutorial";
    static constexpr const char* ActivitiesNotification = "ActivitiesNotification";  // the layer for toasts
    static constexpr const char* ActivitySleepMode = "ActivitySleepMode";
};

// The argument of the confirm and warning popups.
struct ModalConfirmData {
    std::string title, content;
    Action onYesClick, onNoClick;
    std::string textYes, textNo;
    bool haveNoButton = true;          // whether there is a button that says "no"
    bool reverseButton = false;        // true: the "yes" button is the first one instead of the last
    bool callsNoOnlyByButton = false;  // true: a tap beside the popup or the back key closes it without calling onNoClick
};

// How a modal is opened. The defaults fit nearly all modals.
struct ModalOpening {
    bool playAnimation = true;
    std::optional<bool> closeWhenClickOnBackDrop{};  // when not given, such a click closes the modal
    std::optional<float> backDropAlpha{};            // when not given, that of the backdrop's template: 0.7
    bool isOverlap = false;                          // true: an open modal of the same key stays open, too, instead of being replaced
    bool sendEvent = true;                           // publishes tutorial_modal_opened
    std::string modalLayer = UiConstant::Modals;
    std::function<void(View&, const Args&)> onLoaded{};
};

// Tells which views the back key leaves open.
struct BackKeyHelper {
    static bool IsInNotBackKeyActivity(std::string_view key);  // whether the back key leaves this activity open
    static bool IsInNotBackKeyModal(std::string_view key);     // whether the back key leaves this modal open
};

struct UIService {
    // ---- modals. Those that return nothing do not wait until the view has come or gone. While another one comes or goes only what
    // the player asks for by a tap is refused; all else opens when the layer has come to rest, in the order in which it was asked for.
    static Task<> OpenModalAsync(ModalType modalType, Args args = {}, ModalOpening how = {});
    static void OpenModal(ModalType modalType, Args args = {}, ModalOpening how = {}) {
        OpenModalAsync(modalType, std::move(args), std::move(how)).Forget();
    }
    // Opens a modal of the mine, like OpenModalAsync.
    static Task<> OpenMineModalAsync(ModalType modalType, Args args = {}, bool playAnimation = true,
        std::optional<bool> closeWhenClickOnBackDrop = {}, std::optional<float> backDropAlpha = {});
    static Task<> OpenModalPreview(ModalType modalType, Args args = {});  // opens a modal in front of all other modals and activities
    static void CloseModal(bool playAnimation = true);
    static void CloseModal(const Object& inside, bool playAnimation = true);  // closes the modal that contains this object
    // Closes the topmost modal of a layer, of UiConstant::Modals if none is given.
    static Task<> CloseModalAsync(std::string modalLayer = {}, bool playAnimation = true);
    static void CloseAllModals();
    static Task<> CloseAllModalsAsync();
    static int GetModalCountActive(std::string_view modalConstant);  // modalConstant: a layer, such as UiConstant::Modals

    // ---- screens
    static Task<> OpenScreenAsync(
        std::string resourcePath, bool playAnimation = true, std::function<void(View&, const Args&)> onLoaded = {}, Args args = {});
    static Task<Screen*> OpenScreenMainMenuAsync();
    static Task<> CloseScreenAsync(bool playAnimation = true, Args args = {});

    // ---- activities
    static Task<> OpenActivityAsync(
        std::string resourcePath, bool playAnimation = true, std::function<void(View&, const Args&)> onLoaded = {}, Args args = {});
    static Task<> OpenActivityAsync(
        ActivityType activity, bool playAnimation = true, std::string layer = UiConstant::Activities, Args args = {});
    static void OpenActivity(ActivityType activity, Args args = {}) {
        OpenActivityAsync(std::string(EnumName(activity)), true, {}, std::move(args)).Forget();
    }
    static void CloseActivityAsync(std::string resourcePath, bool playAnimation = true);
    static Task<> CloseAllActivities(ActivityContainer& container);
    static bool IsHasActivityShow();  // whether more than one activity is open
    static Task<> ShowActivityHubMainMenu(bool playAnimation = true);
    static void ActiveActivityHubMainMenu(bool active);  // shows or hides activity_hub_main_menu, without closing the view
    static Task<> OpenActivitySleepMode();
    static void CloseSleepMode();
    static Task<> OpenWinCampaignActivity();
    static Task<> OpenLoseCampaignActivity(bool showTip);

    static Task<> CloseAllUI();
    static bool IsInMainMenu();               // whether the home screen is shown without a sheet over it
    static void SetIsInMainMenu(bool value);  // for the menu bar, which opens and closes the sheets

    // ---- the back key
    static Task<> OnAndroidBackButtonTrigger();
    // Adds a step for the back key when no view is left to close, such as closing a tab of the main menu or leaving a mode of the game. The
    // newest step is asked first, until one returns true; after the last the player is asked whether to quit.
    static void AddBackKeyStep(std::function<bool()> step);

    // ---- short messages and rewards
    static void ShowToastNotification(const std::string& content);
    static void ShowLogicCodePopup(int logicCode);             // tells the player why an action was refused; logicCode: a LogicCode
    static void ShowToastPowerChange(const BigNumber& power);  // power: the new one
    static void ShowToastRewards(const std::vector<ResourceItem>& resourceItems);
    static void ShowReward(const ResourceItem& reward);
    static void ShowRewards(const std::vector<ResourceItem>& rewards, bool checkCondition, bool useActivity, bool useToast);
    // Shows a single reward as a toast, and several as a list.
    static void ShowRewards(const std::vector<ResourceItem>& rewards) { ShowRewards(rewards, true, false, false); }
    static void ShowRewards(const std::vector<ResourceItem>& rewards, bool useActivity) { ShowRewards(rewards, false, useActivity, false); }
    static void ShowPreviewReward(const std::vector<ResourceItem>& rewards);  // lists rewards that the player can win, and gives none
    static void ShowMiniGameRewards(const std::vector<ResourceItem>& rewards);
    static void ShowFuseEnhanceModal(Args args);

    // ---- questions. The answer runs when the popup has gone; a tap beside it counts as no.
    static Task<> OpenModalPopupConfirm(Action onClickYes, std::string content, std::string textYes = {}, std::string textNo = {},
        Action onClickNo = {}, bool playAnimation = true, bool haveNoButton = true, bool reverseButton = false,
        std::string layerModal = UiConstant::Modals);
    static Task<> OpenModalPopupWarning(Action onClickYes, std::string content, Action onClickCancel = {}, bool playAnimation = true,
        bool haveNoButton = true, bool reverseButton = false);
    // Lets the player choose how many fights to win without fighting ("sweep"); onSweep gets that number. resourceItem: the key that each
    // sweep costs, and how many the player has. sweepAdQuantity: how many sweeps need no key.
    static Task<> OpenModalSweepConfirm(std::function<void(int)> onSweep, const ResourceItem& resourceItem, int sweepAdQuantity,
        std::string title, std::string description, std::string sweepButtonName);

    // ---- a view that covers everything while the player has to wait; it closes by itself after 10 s
    static void OpenLoadingActivity();
    static void CloseLoadingActivity();
};

// Covers everything while the game waits for an answer from outside, such as the store's or a server's.
class LoadingActivity : public Activity {
public:
    static constexpr double MAX_TIME_SHOW = 10.0;
    DESCRIBE(LoadingActivity)
    Task<> Initialize(Args args) override;
    Task<> WillHide(Args args) override;

private:
    Task<> CloseAfterTimeout();
    engine::Life _waiting{this};
};

// A view that can show the player a line of text for a moment, such as activity_toast_notification.
class ToastNotificationView {
public:
    virtual ~ToastNotificationView() = default;
    virtual void ShowToastNotification(const std::string& content) = 0;
};

// Registers the components of this folder for use in templates, and lets the back key close views.
void RegisterNavigator(engine::Game& game);
