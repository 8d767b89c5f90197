#include "sidemodes/instruction_in_steps.h"

#include "engine/format.h"
#include "foundation/localize_service.h"

Task<> InstructionInSteps::Initialize(Args) {
    nextBtn->onClick = [this] { Show(_currentIndex + 1); };
    previousBtn->onClick = [this] { Show(_currentIndex - 1); };
    Show(0);
    return {};
}

void InstructionInSteps::Show(int step) {
    const int last = static_cast<int>(anims.size()) - 1;
    _currentIndex = std::clamp(step, 0, last);
    previousBtn->SetInteractable(_currentIndex > 0);
    nextBtn->SetInteractable(_currentIndex < last);
    descriptionTxt->Set(LocalizeService::GetLocalizedString(engine::Format(text, {_currentIndex})));
    descriptionTxt->Owner().alpha = 0;
    engine::FadeTo(descriptionTxt->Owner(), 1, engine::Unscaled{1});
    spineTutorial->Player().Play(0, anims[static_cast<size_t>(_currentIndex)], true);
}
