#include "events/giant/sweet_shop_views.h"

#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/sound/audio_utility.h"
#include "heroes/hero_service.h"
#include "uikit/preview_service.h"

extern const ModalType modal_not_enough_candy;

using namespace EventAngryGiant;

static EventAngryGiantService& League() { return PlayerService::Of<EventAngryGiantService>(); }

static void ShowResult(ResultCode code) {
    if (code.IsSuccess()) Sound::PlayUISound(AudioClipName::sweets);
    else if (code == LogicCode::NOT_ENOUGH_RESOURCES) UIService::OpenModal(modal_not_enough_candy);
    else UIService::ShowLogicCodePopup(code.LogicCode);
}

void UIEventAngryGiantShopElement::InitData(const PlayerEventAngryGiantShopItem& slot) {
    Show(EventAngryGiantService::SWEET_SHOP, slot.ItemSelling, slot.IsSold, slot.CandyCost,
        [id = slot.ItemSlot] { ShowResult(League().OnShopDailyItemPurchase(id)); });
}

void EventAngryGiantShopHero::SetData() {
    const AngryGiantShopHeroCsv& offer = League().GetShopHeroCsv();
    const bool isOwned = PlayerService::Of<HeroService>().IsHeroOwned(offer.heroId);
    figure->SetPuppet("character_spine_" + std::to_string(offer.heroId));
    nameTxt->Set(Localized("hero_name_" + std::to_string(offer.heroId)));
    soldOut->SetActive(isOwned);
    buyBtn->Owner().SetActive(!isOwned);
    EventAngryGiantService::SWEET_SHOP.ShowPrice(*buyBtn, offer.cost);
    buyBtn->onClick = [] { ShowResult(League().OnBuyHero()); };
    previewBtn->onClick = [id = offer.heroId] { PreviewService::ShowHero(id); };
}

Task<> ModalEventAngryGiantShop::Initialize(Args) {
    _shopItems.SetTemplate(*shopItemSample);
    refreshBtn->onClick = refreshByAdBtn->onClick = [this] { Refresh(); };
    Sub(this, MessageId::new_day, [this](const Message&) { Load(); });
    Sub(this, MessageId::shop_special_purchase_success, [this](const Message&) { UpdateRefreshButtons(); });
    Sub(this, MessageId::on_earn_hero, [this](const Message&) { eventAngryGiantShopHero->SetData(); });
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::candy) Load();
    });
    League().CheckNewDay();
    Load();
    return {};
}

void ModalEventAngryGiantShop::Load() {
    _shopItems.Clear();
    for (const PlayerEventAngryGiantShopItem& slot : League().GetShopItems())
        if (slot.HasItem()) _shopItems.Next().InitData(slot);
    eventAngryGiantShopHero->SetData();
    UpdateRefreshButtons();
    timeRemain->SetData(League().GetRemainTimeToRefreshDay());
}

void ModalEventAngryGiantShop::UpdateRefreshButtons() {
    const RefreshShopType type = League().GetRefreshShopType();
    refreshBtn->Owner().SetActive(type != RefreshShopType::Ad);
    refreshByAdBtn->Owner().SetActive(type == RefreshShopType::Ad);
    refreshBtn->SetSprite(type == RefreshShopType::Free);
    refreshByAdBtn->SetData(League().ShopAds(), true);
}

// Replaces the goods on offer. When no refresh is left, offers the pack that brings more of them a day, unless the player has it.
void ModalEventAngryGiantShop::Refresh() {
    if (League().GetRefreshShopType() == RefreshShopType::None && !League().IsPurchaseSpecialPack())
        return UIService::OpenModal(modal_not_enough_candy);
    League().OnShopRefreshDailyItems([self = Ref<ModalEventAngryGiantShop>(this)](ResultCode code) {
        if (!code.IsSuccess()) return UIService::ShowLogicCodePopup(code.LogicCode);
        if (self) self->Load();
    });
}
