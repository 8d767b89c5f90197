#include "heroes/collectible/collectible_card.h"

void CollectibleCard::Created() {
    selectBtn->onClick = [this] {
        if (const auto action = _onClick) action(_id);
    };
}

void CollectibleCard::SetLockObj(bool isOwned) {
    lockObj->SetActive(!isOwned);
    icon->Owner().greyed = holderRarity->Owner().greyed = !isOwned;
}

void TallEnough::FitIntoParent() {
    const Object* parent = Owner().Parent();
    if (!parent || parent->Size().y <= 0) return;
    engine::Vec2 place = parent->Size() - engine::Vec2{0, lower};
    if (place.y < height) place.y -= upper;
    const float scale = std::min(1.f, place.y / height);
    const engine::Vec2 more = place / scale - parent->Size();
    if (more == Owner().SizeDelta()) return;
    Owner().SetScale(scale);
    Owner().SetSizeDelta(more);
    Owner().JumpTo({0, lower});
}

void ScrollHint::LateFrame(float) {
    const bool isLonger = scroll->_content->Size().y > scroll->Owner().Size().y + 1;
    scrollHint->SetActive(scroll->IsActive() && isLonger && scroll->Normalized().y > 0.05f);
}
