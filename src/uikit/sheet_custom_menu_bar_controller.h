#pragma once
// The tabs of a view that has several pages. One page is always open. A mark slides to the chosen tab and shows its name and red dot.
#include "foundation/ui/ui_service.h"
#include "uikit/buttons.h"
#include "uikit/notification_observer.h"
#include "uikit/tutorial_hand.h"

// The name and the red dot that the sliding mark takes over from the chosen tab.
class ButtonSheetDataContainer : public engine::Component {
public:
    std::string GetButtonName() const { return _buttonName->Get(); }
    ShowNotificationType ShowNotiType() { return notificationObserver ? notificationObserver->GetDotType() : ShowNotificationType::none; }
    NotificationObserver* Observer() const { return notificationObserver; }
    Ref<Text> _buttonName;
    Ref<NotificationObserver> notificationObserver;
    DESCRIBE(ButtonSheetDataContainer, _buttonName, (notificationObserver, Optional))
};

// The mark that slides to the chosen tab, with the tab's name and red dot.
class SheetMoveableButtonUI : public engine::Component {
public:
    void SetData(const std::string& buttonName, ShowNotificationType type);
    void UpdateNoti(ShowNotificationType type) { ShowDot(*_notiBadge, type); }
    // Shows or hides the sign that an ad waits.
    void SetAdNotiObj(bool value) {
        if (_notiAd) _notiAd->SetActive(value);
    }
    Ref<Text> _buttonName;
    Ref<Object> _notiBadge, _notiAd;
    DESCRIBE(SheetMoveableButtonUI, _buttonName, _notiBadge, (_notiAd, Optional))

protected:
    void Created() override { SetAdNotiObj(false); }
};

// A bar of tabs. Each tab opens its page in sheetContainer.
class SheetCustomMenuBarController : public engine::Component {
public:
    static constexpr float DURATION = 0.25f;  // seconds in which the mark slides to the chosen tab
    Task<> Initialize(bool initAll);  // ends when all pages are made or, without initAll, when the first one is: the others follow later
    void GoToFirstSheet();
    void GoToSheet(SheetType sheetType, int targetId);
    void OnClickSheetBtn(ButtonSheetUI& tab, Args args = {});
    Task<> ProcessWhenClickSheetButton(Ref<ButtonSheetUI> tab, Args args);
    void MoveSelectButton(ButtonSheetUI& tab);  // slides the mark of the chosen tab to this one
    bool IsSheetTypeInThis(SheetType sheetType) const { return Find(sheetType) != nullptr; }
    bool IsSheetTypeInActive(SheetType sheetType) const;  // whether this page is the open one
    void ShowTutorialHand(SheetType sheetType);
    void HideTutorialHand() { handTutorial->Hide(); }

    Ref<SheetContainer> sheetContainer;
    Ref<SheetMoveableButtonUI> moveButton;    // the mark that slides to the chosen tab
    std::vector<Ref<ButtonSheetUI>> buttons;  // the tabs; GoToFirstSheet opens the page of the first
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SheetCustomMenuBarController, sheetContainer, moveButton, buttons, handTutorial)

private:
    ButtonSheetUI* Find(SheetType sheetType) const;
    Task<> RegisterPages(size_t from, size_t to);  // loads the pages of the tabs `from` to `to` - 1 into sheetContainer
    void Choose(const ButtonSheetUI* tab);
    void SetMoveButtonData(ButtonSheetUI& tab);  // shows the tab's name and red dot on moveButton, the mark of the chosen tab
    void RemoveDotListener();                    // ends the updates of moveButton's red dot
    Ref<ButtonSheetDataContainer> _currentButtonDataContainer;  // the name and red dot of the chosen tab
    int _listener = 0;                                          // the number of the listener that keeps moveButton's red dot up to date
    engine::Tween _sliding;
    bool _isInitialized = false, _isProcessing = false;
};
