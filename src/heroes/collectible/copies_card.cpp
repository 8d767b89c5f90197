#include "heroes/collectible/copies_card.h"

#include <algorithm>

#include "engine/tween.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"

void ShowLevel(ProcessLevelDetailUI& process, const CollectibleState& state) {
    process.SetData(state.level, static_cast<float>(state.copies), static_cast<float>(state.copiesNeeded), state.isMaxLevel);
}

void CopiesCard::Show(const CollectibleState& state, const engine::Sprite* icon, bool isEquipped) {
    ShowPicture(state.rarity, icon);
    if (state.id == card->Id() && _level > 0 && state.level > _level && IsActive()) CelebrateLevel();
    _level = state.level;
    card->SetId(state.id);
    card->levelTxt->Set(LocalizeService::GetLocalizedString("lv_x", {state.level}));
    SetOwned(state.isOwned);
    card->equippedObj->SetActive(isEquipped);
    processLevel->Owner().SetActive(true);
    processLevel->SetData(static_cast<float>(state.copies), static_cast<float>(state.copiesNeeded), state.isMaxLevel);
    ShowQuickButtons(state.isOwned && !isEquipped, state.isOwned && isEquipped);
}

// Celebrates a new level. Cards further to the right begin later, so that a wave runs over the page when many levels rise at once.
void CopiesCard::CelebrateLevel() {
    constexpr float kWave = 3000;  // units a second: how fast the celebration runs from the left cards to the right ones
    const float delay = std::max(0.0f, Owner().WorldPosition().x) / kWave;
    engine::StopTweens(Owner());
    Owner().SetScale(_scale);
    card->selectBtn->squash = false;  // a button that is pressed while it grows would stay as large as it is at that moment
    engine::ScaleTo(Owner(), _scale * 1.16f, engine::Unscaled{0.1}, {.delay = delay, .loops = 2, .backAndForth = true}).Then([this] {
        card->selectBtn->squash = true;
    });
    cheers->delay = delay;
    cheers->Play();
}

void CopiesCard::ShowPicture(RarityEnum rarity, const engine::Sprite* icon) {
    card->holderRarity->SetSprite(LoadSpriteService::LoadHolderRaritySprite(rarity));
    card->icon->SetSprite(icon);
    SetOwned(true);
    processLevel->Owner().SetActive(false);
    ShowQuickButtons(false, false);
}

void CopiesCard::SetOwned(bool isOwned) {
    card->lockObj->SetActive(!isOwned);
    card->holderRarity->color = isOwned ? engine::Color() : missingColor;
}

void CopiesCard::ShowQuickButtons(bool canEquip, bool canUnEquip) {
    if (quickEquipBtn) quickEquipBtn->Owner().SetActive(canEquip);
    if (quickUnEquipBtn) quickUnEquipBtn->Owner().SetActive(canUnEquip);
}

void CopiesCard::SetLevelColor(int levelCompare, const engine::Color& color) {
    card->levelTxt->color = _level < levelCompare ? color : engine::Color();
}
