#include "uikit/bonus_bar.h"

#include <algorithm>

#include "foundation/ui/ui_service.h"
#include "uikit/progress.h"

void BonusBar::SetData(int current, float length, const std::vector<Mark>& marks, std::function<void(int)> claim) {
    points->Set(std::to_string(current));
    FillBar(*fill, length > 0 ? std::clamp(static_cast<float>(current) / length, 0.0f, 1.0f) : 0);
    _chests.Clear();
    for (const Mark& mark : marks) {
        BonusChest& chest = _chests.Next();
        const engine::Vec2 place{length > 0 ? static_cast<float>(mark.require) / length : 0, 0.5f};
        chest.Owner().SetAnchors(place, place);
        const size_t look = mark.isClaimed ? 2 : mark.canClaim ? 1 : 0;
        if (look < chest.looks.size()) chest.chest->SetSprite(chest.looks[look]);
        chest.chest->Owner().SetScale(mark.canClaim ? chest.readyScale : 1);
        chest.light->SetActive(mark.canClaim);
        chest.check->SetActive(mark.isClaimed);
        chest.valueTxt->Set(std::to_string(mark.require));
        chest.button->onClick = [mark, claim] {
            if (mark.canClaim) return claim(mark.require);
            if (!mark.isClaimed) UIService::OpenModal(ModalType::modal_preview_rewards, {mark.rewards}, {.closeWhenClickOnBackDrop = true, .backDropAlpha = 0.7f});
        };
    }
}
