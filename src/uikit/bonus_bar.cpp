#include "uikit/bonus_bar.h"

#include <algorithm>

#include "foundation/ui/ui_service.h"
#include "uikit/progress.h"

extern const ModalType modal_preview_rewards;

// Makes the chests smaller, down to half their size, where two marks are closer together than a chest is wide.
static float ScaleFor(const std::vector<BonusBar::Mark>& marks, float pointsToWidth, float chestWidth) {
    float scale = 1;
    for (size_t i = 1; i < marks.size(); ++i)
        scale = std::min(scale, static_cast<float>(marks[i].require - marks[i - 1].require) * pointsToWidth / chestWidth);
    return std::max(scale, 0.5f);
}

// Returns the picture of a chest. The further the chest stands along its bar, the finer the picture; only the last chest has the crown.
static const std::string& ChestPicture(const BonusChest& chest, const BonusBar::Mark& mark, size_t place, size_t places) {
    if (mark.isClaimed) return chest.empty;
    const std::vector<std::string>& ranks = mark.canClaim ? chest.open : chest.shut;
    return ranks[place + 1 == places ? ranks.size() - 1 : place * (ranks.size() - 1) / (places - 1)];
}

void BonusBar::SetData(int current, float length, const std::vector<Mark>& marks, std::function<void(int)> claim) {
    points->Set(std::to_string(current));
    FillBar(*fill, length > 0 ? std::clamp(static_cast<float>(current) / length, 0.0f, 1.0f) : 0);
    _chests.Clear();
    const float scale = length > 0 ? ScaleFor(marks, Owner().SizeDelta().x / length, chestSample->Owner().SizeDelta().x) : 1;
    for (size_t i = 0; i < marks.size(); ++i) {
        const Mark& mark = marks[i];
        BonusChest& chest = _chests.Next();
        const engine::Vec2 place{length > 0 ? static_cast<float>(mark.require) / length : 0, 0.5f};
        chest.Owner().SetAnchors(place, place);
        chest.Owner().SetScale(scale);
        chest.chest->SetSprite(ChestPicture(chest, mark, i, marks.size()));
        chest.chest->Owner().SetScale(mark.canClaim ? chest.readyScale : 1);
        chest.light->SetActive(mark.canClaim);
        chest.check->SetActive(mark.isClaimed);
        chest.valueTxt->Set(std::to_string(mark.require));
        chest.button->onClick = [mark, claim] {
            if (mark.canClaim) return claim(mark.require);
            if (!mark.isClaimed) UIService::OpenModal(modal_preview_rewards, {mark.rewards});
        };
    }
}
