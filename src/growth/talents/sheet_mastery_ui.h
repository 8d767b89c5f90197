#pragma once
#include "growth/talents/mastery_service.h"
#include "growth/talents/talent_board.h"

// The board of a PointTree, with the points that are left and the button that resets it.
class PointBoard : public TalentBoard {
public:
    // The messages after which the board changes, and the question whether to reset all learned nodes. Each PointTree has its own.
    struct BoardMessages {
        MessageId learned, reset, selected;
        const char* question;  // localization key of the question before a reset
    };
    void InitData(PointTree& tree, BoardMessages words);

    Ref<Text> masterPointTxt;
    Ref<BaseButtonUI> resetBtn, cheatPointsBtn;
    DESCRIBE(PointBoard, masterPointTxt, resetBtn, cheatPointsBtn)

private:
    void OnClickReset();
    PointTree* _tree = nullptr;
    const char* _resetQuestionKey = "";
};

// The page of the two point trees, mastery and ascension, each on a tab of its own.
class SheetMasteryUI : public Sheet {
public:
    Task<> WillEnter(Args args) override;

    Ref<PointBoard> masteryBoard, ascensionBoard;
    Ref<Toggle> masteryToggle, ascensionToggle;
    Ref<Button> lockAscension;  // covers the ascension's tab while that is locked; a tap shows a message
    DESCRIBE(SheetMasteryUI, masteryBoard, ascensionBoard, masteryToggle, ascensionToggle, lockAscension)

protected:
    void Created() override;

private:
    void OnMasteryValueChange(bool isOn);  // shows the mastery board if its tab is on, otherwise the ascension board
    void LoadAscension();                  // locks the ascension's tab until a hero has brought an ascension point
};
