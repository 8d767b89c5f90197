#pragma once
#include "growth/talents/mastery_service.h"
#include "growth/talents/talent_board.h"

// A tree that points pay for, with what is left of them, and the way to take all back.
class PointBoard : public TalentBoard {
public:
    struct Words {
        MessageId learned, reset, selected;
        const char* question;
    };
    void InitData(PointTree& tree, Words words);

    Ref<Text> masterPointTxt;
    Ref<BaseButtonUI> resetBtn, cheatPointsBtn;
    DESCRIBE(PointBoard, masterPointTxt, resetBtn, cheatPointsBtn)

private:
    void OnClickReset();
    PointTree* _tree = nullptr;
    const char* _question = "";
};

// The rigging over the stage: what the heroes have learned, and behind it the ladder to the grid.
class SheetMasteryUI : public Sheet {
public:
    Task<> WillEnter(Args args) override;

    Ref<PointBoard> masteryBoard, ascensionBoard;
    Ref<Toggle> masteryToggle, ascensionToggle;
    Ref<Button> lockAscension;
    DESCRIBE(SheetMasteryUI, masteryBoard, ascensionBoard, masteryToggle, ascensionToggle, lockAscension)

protected:
    void Created() override;

private:
    void OnMasteryValueChange(bool isOn);
    void LoadAscension();
};
