#include "heroes/collectible/modal_collectible_detail.h"

#include "engine/tween.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "heroes/collectible/copies_message.h"

void ShowRarityName(Text& text, RarityEnum rarity) {
    text.Set(rarity == RarityEnum::none ? std::string() : LocalizeService::GetLocalizedString(EnumName(rarity)));
    text.color = RarityService::GetColor(rarity);
}

void ModalCollectibleDetail::Created() {
    equipBtn->onClick = [this] { OnClickEquip(); };
    removeBtn->onClick = [this] { OnClickRemove(); };
    enhanceBtn->onClick = [this] { OnClickEnhance(); };
    fuseBtn->onClick = [this] { OnClickFuse(); };
    Sub(this, CopiesMessage::Earned, [this](const Message&) { ReloadData(); });
    handTutorial->Hide();
}

Task<> ModalCollectibleDetail::Initialize(Args args) {
    _id = args.Or(0, CollectibleConstant::NONE);
    ReloadData();
    if (!isPreview && !buttonContainer->ActiveSelf()) Owner().SetSize(Owner().Size() - engine::Vec2{0, buttonContainer->Size().y});
    return {};
}

void ModalCollectibleDetail::ReloadData() {
    const Content content = GetContent(_id);
    const CollectibleState& state = content.state;
    nameTxt->Set(content.name);
    ShowRarityName(*rarityTxt, state.rarity);
    card->ShowPicture(state.rarity, content.icon);
    card->SetOwned(state.isOwned);
    ShowLevel(*processLevelDetail, state);
    ownedEffectTxt->Set(content.ownedEffect.GetStatDetailInTextWithColor());
    ShowTypeSpecificDetails(content);

    notOwnedObj->SetActive(!state.isOwned && !isPreview);
    buttonContainer->SetActive(state.isOwned && !isPreview);
    equipBtn->Owner().SetActive(!content.isEquipped);
    removeBtn->Owner().SetActive(content.isEquipped && content.canRemove);
    enhanceBtn->Owner().SetActive(!state.isMaxLevel);
    enhanceBtn->SetInteractable(state.canEnhance);
    fuseBtn->Owner().SetActive(state.canFuse);
}

void ModalCollectibleDetail::OnClickEnhance() {
    const int before = GetContent(_id).state.level;
    EnhanceOne(_id);
    ReloadData();
    if (GetContent(_id).state.level <= before) return;
    Sound::PlayUISound(AudioClipName::enhance_stat);
    card->CelebrateLevel();
    Object& level = processLevelDetail->_level->Owner();
    engine::StopTweens(level);
    level.SetScale(1);
    engine::Punch(level, {0.5f, 0.5f}, engine::Unscaled{0.2}, 1);
}

void ModalCollectibleDetail::OnClickFuse() {
    const ResultCodeWithReward result = FuseCopies(_id);
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    UIService::CloseModal(Owner(), false);
    UIService::ShowFuseEnhanceModal({std::vector{*result.Reward}, false});
}

// ---------------------------------------------------------------- the pointing hand

void ModalCollectibleDetail::ShowTutorialHand() {
    _tutorialHandLife.Restart();
    PointAtEquipButton().Forget();
}

void ModalCollectibleDetail::HideTutorialHand() {
    _tutorialHandLife.End();
    handTutorial->Hide();
}

Task<> ModalCollectibleDetail::PointAtEquipButton() {
    co_await engine::Frames(3, _tutorialHandLife);
    if (equipBtn->Owner().IsActive()) handTutorial->PointAt(equipBtn->Owner(), TutorialHandDirection::left_up);
}
