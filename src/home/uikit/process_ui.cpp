#include "home/uikit/process_ui.h"

#include "foundation/localize_service.h"

void ProcessLevelItemUI::SetData(float current, float max, bool isMaxLevel) {
    const bool isFull = isMaxLevel || current >= max;
    _fillImage->amount = isFull ? 1 : std::max(0.f, current / max);
    _fillImage->SetSprite(isFull ? fullSprite : normalSprite);
    _process->Set(isMaxLevel ? LocalizeService::GetLocalizedString("max") : fmt::format("{}/{}", current, max));
}

void ProcessLevelDetailUI::SetData(int level, float current, float max, bool isMaxLevel) {
    _level->Set(std::to_string(level));
    _processLevel->SetData(current, max, isMaxLevel);
}
