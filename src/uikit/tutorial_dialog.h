#pragma once
// The dialog of the lessons: one sentence on a board that the prompter holds up. A tap closes it.
#include "foundation/ui/ui_service.h"
#include "uikit/tutorial_data.h"

// The button that covers the screen behind the sentence. A tap closes the dialog; if it hits the widget at which the tutorial's hand points, that
// widget is clicked, too.
class WhisperCover : public engine::Button {
public:
    DESCRIBE(WhisperCover)
    void OnClick(const engine::PointerEvent& e) override;
};

class ActivityTutorialDialog : public Activity {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> contentTxt;
    Ref<Object> boardRect;
    Ref<engine::Button> closeBtn;  // covers the whole screen
    Ref<engine::Shade> background;
    float edge = 150;  // between the board and the edge of the screen
    DESCRIBE(ActivityTutorialDialog, contentTxt, boardRect, closeBtn, background, edge)

protected:
    void Frame(float seconds) override;  // hides the dialog while Turns::IsHeld() is true, such as during a victory

private:
    void PlaceBoard(BoardPosition position);
    void MoveBoardAside();  // moves the board off the widget at which the tutorial's hand points
    void Close();
    Action _closeAction;
    BoardPosition _requestedPosition = BoardPosition::middle;
    bool _isAboutOpenPage = false;  // the sentence is about the page that is open
};

// Shows the sentences of the lessons.
struct TutorialHelper {
    // Shows a sentence: one after the other, and never over a reward, a new feature or a victory. `closeAction` runs when the player has
    // tapped the sentence away.
    static void ShowTutorialDialog(std::string content, Action closeAction, float backgroundAlpha, BoardPosition boardPosition);
    static bool IsDialogShown();
};
