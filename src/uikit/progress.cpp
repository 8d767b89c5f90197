#include "uikit/progress.h"

#include <algorithm>

#include "engine/format.h"
#include "foundation/localize_service.h"

using engine::Format;

void FillBar(Image& fill, float share) {
    share = std::clamp(share, 0.f, 1.f);
    Object& o = fill.Owner();
    o.SetActive(share > 0);
    const engine::Vec2 room = o.Parent()->Size(), size = o.SizeDelta();
    // The fill is never shorter than its two round ends.
    const float shortest = room.x > 0 ? std::min(1.f, (o.Size().y - size.x) / room.x) : 0;
    o.SetAnchors({0, o.AnchorMin().y}, {std::max(share, shortest), o.AnchorMax().y});
}

static float Share(double current, double max) { return max > 0 ? static_cast<float>(current / max) : 1; }

void ProcessUI::SetData(int currentValue, int maxValue, bool isMax) {
    FillBar(*_fillImage, isMax ? 1 : Share(currentValue, maxValue));
    if (_process) _process->Set(isMax ? LocalizeService::GetLocalizedString("max") : Format("{0}/{1}", {currentValue, maxValue}));
}

void ProcessLevelItemUI::SetData(float currentProcess, float maxProcess, bool isMaxLevel) {
    const bool full = isMaxLevel || currentProcess >= maxProcess;
    _fillImage->SetSprite(full ? maxSprite : normalSprite);
    FillBar(*_fillImage, isMaxLevel ? 1 : Share(currentProcess, maxProcess));
    if (_process) _process->Set(isMaxLevel ? LocalizeService::GetLocalizedString("max") : Format("{0}/{1}", {currentProcess, maxProcess}));
}

void ProcessLevelDetailUI::SetData(int level, float currentProcess, float maxProcess, bool isMaxLevel) {
    _level->Set(std::to_string(level));
    _processLevel->SetData(currentProcess, maxProcess, isMaxLevel);
}

void QuestProcessUI::SetData(int64_t questProgress, int64_t requireNumber, bool isClaimed) {
    FillBar(*_fillImage, Share(static_cast<double>(questProgress), static_cast<double>(requireNumber)));
    if (fillSprites.size() > 1) _fillImage->SetSprite(fillSprites[isClaimed ? 0 : 1]);
    _process->Set(Format("{0}/{1}", {questProgress, requireNumber}));
    _process->color = isClaimed ? claimColor : normalColor;
}
