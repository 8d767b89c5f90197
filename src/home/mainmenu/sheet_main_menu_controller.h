#pragma once
#include "foundation/ui/ui_service.h"
#include "uikit/buttons.h"
#include "uikit/menu_messages.h"
#include "uikit/tutorial_hand.h"

// The bar at the bottom: each button opens its sheet over the running fight, the button of the open sheet closes it. At most one sheet is
// open. It does one thing at a time: taps are ignored meanwhile, calls from the code wait.
class SheetMainMenuController : public engine::Component {
public:
    Task<> InitializeAsync();
    Task<> InitializeHeroAndShopSheet() { return RegisterSheets(true); }
    Task<> InitializedOtherSheets() { return RegisterSheets(false); }  // loads all sheets but those for heroes and the shop
    void OnClickSheetBtn(MenuButtonUI& button);
    // Opens the button's sheet with `args`, or closes the sheet if it is open. isSentThere: a link leads the player to the sheet, so an open one
    // stays open and shows what `args` ask for.
    Task<> ProcessWhenClickSheetButton(Ref<MenuButtonUI> button, Args args, bool isSentThere = false);
    Task<> GoToSheet(SheetType sheetType, int targetId);
    Task<bool> GoToShopSheet(GoToShopMessage target);     // false when the bar has no button for the shop
    bool CloseAllSheet();                                 // false when none was open. One that is opening closes as soon as it is open
    bool IsSheetTypeInActive(SheetType sheetType) const;  // whether this page is the open one
    void OnInMainMenuChange(bool value);                  // value: whether the home screen is open without a sheet over it
    void ShowTutorialHand(SheetType sheetType);
    void ShowHandCloseSheet(SheetType sheetType);  // the tutorial's hand points at the sheet's button until the sheet closes
    void HideTutorialHand();

    Ref<SheetContainer> sheetContainer;
    std::vector<Ref<MenuButtonUI>> buttons;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SheetMainMenuController, sheetContainer, buttons, handTutorial)

protected:
    void Created() override;

private:
    static bool IsLoadedAtStart(SheetType type) { return type == SheetType::sheet_hero || type == SheetType::sheet_shop; }
    MenuButtonUI* Find(SheetType sheetType) const;
    Task<> RegisterSheets(bool first);        // loads the sheets for which IsLoadedAtStart returns `first`
    Task<> CloseAllSheetsWhenIdle();          // waits until no sheet is opening or closing, then closes the open one
    Task<int> RegisterSheet(SheetType type);  // makes the sheet, hidden, and returns its id in sheetContainer
    std::map<SheetType, int> _sheets;
    // _isProcessing: a sheet is being opened or closed. _isInitialized: all sheets can be opened. _hideHand: the tutorial's hand disappears
    // as soon as the open sheet closes.
    bool _isProcessing = false, _isInitialized = false, _hideHand = false;
    Ref<MenuButtonUI> _lastTapped;
    double _lastTap = 0;  // Game::UnscaledNow when _lastTapped was tapped
};
