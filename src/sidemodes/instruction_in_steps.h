#pragma once
#include "uikit/buttons.h"

// How something is played, step by step: a sentence each, and a puppet that shows it. The template says which:
//   <has.InstructionInSteps text="instruction_mini_game_2_{0}" anims="torch;wand;sphere;chest"/>
class InstructionInSteps : public Modal {
public:
    std::string text;                // localization key of the sentences; {0} is the step, from 0 on
    std::vector<std::string> anims;  // the puppet's clip for each step
    Ref<Text> descriptionTxt;
    Ref<BaseButtonUI> nextBtn, previousBtn;
    Ref<engine::PuppetView> spineTutorial;
    DESCRIBE(InstructionInSteps, text, anims, descriptionTxt, nextBtn, previousBtn, spineTutorial)
    Task<> Initialize(Args args) override;

private:
    void Show(int step);
    int _currentIndex = 0;
};
