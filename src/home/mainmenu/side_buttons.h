#pragma once
// Arranges the buttons beside the stage that open features: at most four on each side, the others in a drawer. The button that unfolds the
// drawer has a red dot while a button in it has one. All buttons that a template puts into one of the two columns take part; those that are
// switched off need no room. On a short screen the columns begin higher and are smaller; while a page is open they are hidden.
#include "uikit/buttons.h"

class SideButtons : public engine::Component {
public:
    Ref<Object> sideLeft, sideRight, drawer, drawerButtons;  // drawer: a panel that unfolds, for the buttons without room at the sides
    Ref<Object> temporaryButton;  // a button that comes and goes: the last place on the left is kept for it while it is hidden
    Ref<BaseButtonUI> moreBtn;
    Ref<Button> drawerBack;  // lies behind the drawer: a tap beside the drawer folds it
    int32_t most = 4;        // buttons on each side
    float step = 134;        // from one button to the next
    // Distance of the columns from the screen's upper edge, usual and least, and the height that stays free above the screen's middle.
    float top = 262, leastTop = 170, spaceAboveMiddle = 100;
    DESCRIBE(SideButtons, sideLeft, sideRight, drawer, drawerButtons, temporaryButton, moreBtn, drawerBack, most, step, top, leastTop,
        spaceAboveMiddle)

    void Unfold(bool on);
    bool Fold();  // false when nothing was unfolded
    // Where the tutorial's hand points for this button: at the one that unfolds the drawer while the button is folded away.
    const Object& WayTo(const Object& button) const {
        return button.IsPartOf(*drawer) && !drawer->ActiveSelf() ? moreBtn->Owner() : button;
    }

protected:
    void Created() override;
    void LateFrame(float seconds) override;

private:
    struct PlacedButton {
        Ref<Object> button, dot;
        bool isLeft;  // whether it belongs into the left column; without room there it stands on the right
    };
    void PlaceDrawer();  // makes the drawer as wide as its buttons need, and puts it at moreBtn
    void Arrange();
    void FitHeight();  // places and scales both columns so that they fit the height of the screen
    static void MoveTo(const std::vector<Object*>& buttons, Object& column);
    std::vector<PlacedButton> _placedButtons;  // in order of importance
    std::vector<bool> _shownButtons;           // for each of _placedButtons: whether it is shown
    float _screenHeight = 0;
    double _unfoldedAt = 0;  // Game::UnscaledNow when the drawer was last unfolded
    // Game::LayoutChanges of the interface, and whether a page was open, when the buttons were last arranged.
    std::pair<int64_t, bool> _lastArrangedState{-1, false};
};
