#include "sidemodes/mine/field/merchant.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "uikit/preview_service.h"
#include "uikit/tutorial_dialog.h"

extern const ModalType modal_mine_merchant_instruction, modal_mine_instruction_2;

static MinerService& Mine() { return PlayerService::Of<MinerService>(); }

std::string DescribeMineItem(ItemNonConsumableType type) {
    return Localized(fmt::format("item_non_consumable_{}_description", EnumName(type)));
}
std::string DescribeMineItem(ItemConsumableType type) { return Localized(fmt::format("item_consumable_{}_description", EnumName(type))); }

void ItemNonConsumableLevelUI::Created() {
    icon->SetSprite(LoadSpriteService::LoadMinerIconPower(type));
    previewBtn->onClick = [this] { PreviewService::ShowPreview(DescribeMineItem(type)); };
}

void ItemNonConsumableLevelUI::Initialize(int level) {
    for (size_t i = 0; i < levelImage.size(); ++i) levelImage[i]->color = static_cast<int>(i) < level ? activeColor : deActiveColor;
}

// ---------------------------------------------------------------- the merchant

void MerchantItemSellUI::Initialize(const PlayerMineMerchantItem* offer, int gold) {
    const bool isSold = offer && offer->IsBuy;
    lockObj->SetActive(!offer);
    soldOutObj->SetActive(isSold);
    buyBtn->Owner().SetActive(offer && !isSold);
    icon->Owner().SetActive(offer);
    holder->SetSprite(isSold ? soldOutSprite : normalSprite);
    if (!offer) return;
    const bool isTool = offer->MinerType == MinerType::miner_item_non_comsumable,
               isSupply = offer->MinerType == MinerType::miner_item_consumable;
    const auto tool = static_cast<ItemNonConsumableType>(offer->Id);
    const auto supply = static_cast<ItemConsumableType>(offer->Id);
    if (isTool) icon->SetSprite(LoadSpriteService::LoadMinerIconItemNonConsumable(tool));
    if (isSupply) icon->SetSprite(LoadSpriteService::LoadMinerIconItemConsumable(supply));
    buyBtn->SetData(offer->Cost, false, gold < offer->Cost);
    previewBtn->onClick = [=] {
        PreviewService::ShowPreview(isTool ? DescribeMineItem(tool) : isSupply ? DescribeMineItem(supply) : std::string());
    };
}

Task<> ModalMinerMerchant::Initialize(Args args) {
    const auto data = args.Or(0, MerchantModalData());
    const PlayerMinerCollection& field = Mine().RecordForPlayField();
    _callback = data.callback;
    Mine().GetTimeReRoll(data.resumeGame);
    goldEarn->Set(std::to_string(field.Gold));
    levelMerchant->Set(Localized("lv_x", {field.GetItemNonConsumableLevel(ItemNonConsumableType::medal)}));
    for (const auto& place : merchantItemSellUIs) place->Initialize(field.MerchantItems.Find(place->slotId), field.Gold);
    for (const auto& tool : itemNonConsumableLevelUis) tool->Initialize(field.GetItemNonConsumableLevel(tool->type));
    const int heroId = Mine().GetHeroEquippedId();
    Player::HeroDetailConfigCsv row;
    if (PlayerService::Of<HeroService>().GetHeroDetailCsv(heroId, row))
        heroItemUI->InitData(row, PlayerService::Of<HeroService>().GetPlayerHero(heroId), true, {});
    for (const auto& button : {reRollBtn, pauseBtn}) button->SetInteractable(false);  // there are no rules for these buttons yet
    nextBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    infoBtn->onClick = [] { UIService::OpenModal(modal_mine_merchant_instruction, {}, {.isOverlap = true}); };
    return {};
}

// On the first visit the page is explained step by step.
void ModalMinerMerchant::DidPushEnter(Args) {
    if (!Mine().RecordForPlayField().IsTutorialMerchantActivated) Explain(0);
}

void ModalMinerMerchant::Explain(size_t step) {
    using enum TutorialHandDirection;
    const struct {
        const Object& what;  // what the hand points at
        TutorialHandDirection hand;
        const char* words;    // localization key of the sentence
        BoardPosition board;  // where the sentence is shown
    } steps[] = {
        {merchantItemSellUIs.front()->Owner(), left_up, "tutorial_mine_merchant_item", BoardPosition::bottom},
        {infoBtn->Owner(), left_up, "tutorial_mine_merchant_info", BoardPosition::middle},
        {reRollBtn->Owner(), left_down, "tutorial_mine_merchant_reroll", BoardPosition::middle},
        {nextBtn->Owner(), left_down, "tutorial_mine_merchant_next_level", BoardPosition::middle},
    };
    if (step == std::size(steps)) {
        handTutorial->Hide();
        Mine().RecordForPlayField().IsTutorialMerchantActivated = true;
        Mine().SavePlayerCollection();
        return UIService::OpenModal(modal_mine_instruction_2);
    }
    handTutorial->PointAt(steps[step].what, steps[step].hand);
    TutorialHelper::ShowTutorialDialog(
        Localized(steps[step].words),
        [self = Ref<ModalMinerMerchant>(this), step] {
            if (self) self->Explain(step + 1);
        },
        0, steps[step].board);
}

void ModalMinerMerchant::DidPopExit(Args) {
    if (_callback) _callback();
}

Task<> ModalMerchantInstruction::Initialize(Args) {
    _items.SetTemplate(*sample);
    for (const auto& member : engine::EnumMembers<ItemNonConsumableType>()) {
        const auto type = static_cast<ItemNonConsumableType>(member.value);
        _items.Next().SetData(LoadSpriteService::LoadMinerIconItemNonConsumable(type), DescribeMineItem(type));
    }
    for (const auto& member : engine::EnumMembers<ItemConsumableType>()) {
        const auto type = static_cast<ItemConsumableType>(member.value);
        _items.Next().SetData(LoadSpriteService::LoadMinerIconItemConsumable(type), DescribeMineItem(type));
    }
    instructionBtn->onClick = [] { UIService::OpenModal(modal_mine_instruction_2); };
    return {};
}
