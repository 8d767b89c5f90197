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

void TallEnough::Fit() {
    const Object* parent = Owner().Parent();
    const float missing = std::max(0.f, height - (parent ? parent->Size().y : 0));
    if (missing != Owner().SizeDelta().y) Owner().SetSizeDelta({Owner().SizeDelta().x, missing});
}

void ScrollHint::LateFrame(float) {
    const bool isLonger = scroll->_content->Size().y > scroll->Owner().Size().y + 1;
    scrollHint->SetActive(isLonger && scroll->Normalized().y > 0.05f);
}

void RegisterCollectibles(engine::Game& game) {
    game.GetTemplates().Register<CollectibleCard>();
    game.GetTemplates().Register<TallEnough>();
    game.GetTemplates().Register<ScrollHint>();
}
