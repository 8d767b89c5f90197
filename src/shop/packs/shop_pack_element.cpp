#include "shop/packs/shop_pack_element.h"

#include <algorithm>

#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "heroes/roster/hero_looks.h"
#include "heroes/roster/hero_modals.h"
#include "shop/membership/membership_service.h"
#include "shop/purchases/iap_service.h"
#include "uikit/ads_service.h"
#include "uikit/preview_service.h"

extern const ModalType modal_swap_hero;

static ShopService& Packs() { return PlayerService::Of<ShopService>(); }

// The name of a lasting advantage that a pack brings; empty for all other goods.
static std::string NameOfBenefit(ResourceType type) {
    switch (type) {
        case ResourceType::world_pack_increase_idle_reward: return Localized("world_land_pack_item_2");
        case ResourceType::world_pack_larger_storage: return Localized("world_land_pack_item_1");
        case ResourceType::zodiac_pack_daily_observation: return Localized("zodiac_pack_item_1");
        case ResourceType::mine_pack_refresh: return Localized("mine_refresh");
        case ResourceType::mine_pack_increase_crystal: return Localized("mine_increase_idle_reward");
        case ResourceType::mine_pack_increase_hero_recruiting: return Localized("mine_faster_hero_recruiting");
        case ResourceType::mine_pack_increase_time_claim: return Localized("mine_increase_time_play");
        case ResourceType::ultimate_guardian_pack_item_1:
        case ResourceType::ultimate_guardian_pack_item_2:
        case ResourceType::ultimate_guardian_pack_item_3:
        case ResourceType::membership_daily_reward:
        case ResourceType::membership_quick_explore:
        case ResourceType::membership_sweep_dungeon:
        case ResourceType::membership_ring_dungeon_bonus: return Localized(engine::EnumName(type));
        default: return {};
    }
}

void ShopItemRewardUI::LoadValue() {
    benefitTxt->Set(NameOfBenefit(_item.ResourceType));
    const int amount = _item.ResourceBigNumber.GetValueInInteger();
    switch (_item.ResourceType) {
        case ResourceType::hero: return valueTxt->Set(HeroLooks::Name(_item.ResourceId));
        case ResourceType::remove_ads:
            return valueTxt->Set(amount < 0 ? Localized("remove_all_ads") : std::to_string(amount) + " " + Localized("days"));
        case ResourceType::auto_booster: return valueTxt->Set(Localized("auto_booster"));
        default: break;
    }
    ModuleUiItemReward::LoadValue();
}

// ---------------------------------------------------------------- a pack

void ShopPackElement::Created() {
    purchaseBtn->onClick = [this] { OnClickPurchase(); };
    if (freeBtn) freeBtn->onClick = [this] { OnClickFree(); };
    if (swapBtn) swapBtn->onClick = [this] { OnClickSwap(); };
    if (moduleShowRewards) _rewardsSize = moduleShowRewards->Owner().SizeDelta();
    if (contents) _contentsPlace = contents->Position();
    for (const MessageId id : {MessageId::shop_bundle_purchase_success, MessageId::shop_limited_purchase_success,
             MessageId::shop_special_purchase_success, MessageId::shop_gem_purchase_success})
        Sub(this, id, [this](const Message&) {
            if (Owner().IsActive()) ReloadData();
        });
}

int ShopPackElement::FindPackThatGivesMoney() const {
    const auto isIt = [this](const ResourceItemCsv2& reward) {
        return reward.resourceType == ResourceType::money && reward.resourceId == static_cast<int>(holds);
    };
    for (const PlayerShop* pack : Packs().GetPacks(group))
        if (pack->PackData.resetType == resets && std::ranges::any_of(pack->PackData.rewards, isIt)) return pack->PackId;
    return -1;
}

void ShopPackElement::Enabled() {
    if (packId == 0 && holds != MoneyType::none) packId = FindPackThatGivesMoney();
    if (packId == 0 || _isShown) return;
    const PlayerShop* pack = Pack();
    if (pack && Packs().IsForSale(group, *pack)) InitData(*pack);
    else Owner().SetActive(false);
}

void ShopPackElement::InitData(const PlayerShop& pack) {
    packId = pack.PackId;
    _isShown = true;
    const ShopIAPCsv& row = pack.PackData;
    cover->SetSprite(engine::Format(coverOf, {row.backgroundPath, row.id}));
    if (titleHolder) titleHolder->SetSprite(engine::Format(titleOf, {row.backgroundPath, row.id}));
    LoadProfit(row);
    ReloadData();
}

// Shows the pack as it is now, or hides it if it is no longer sold. Also called after a purchase, which may have been the last.
void ShopPackElement::ReloadData() {
    const PlayerShop* pack = Pack();
    if (!pack) return;
    const ShopIAPCsv& row = pack->PackData;
    if (!Packs().IsForSale(group, *pack)) return End();
    LoadPackName(*pack);
    LoadRewards(row);
    LoadPurchaseButton(*pack);
    LoadRemainTime(*pack);
}

void ShopPackElement::LoadPackName(const PlayerShop& pack) {
    if (!packNameTxt) return;
    const std::string name = Localized(pack.PackData.packName);
    const bool isUnlimited = pack.PackData.limitNumber == ShopConstant::UNLIMIT_NUMBER;
    packNameTxt->Set(isUnlimited ? name : engine::Format("{0} ({1}/{2})", {name, pack.NumberBought, pack.PackData.limitNumber}));
}

void ShopPackElement::LoadProfit(const ShopIAPCsv& row) {
    if (!holderProfit || !profitTxt) return;
    holderProfit->SetActive(row.packProfit > 0);
    profitTxt->Set(row.packProfit > 0 ? engine::Format("x{0:0.#}\n{1}", {row.packProfit, Localized("value")}) : std::string());
}

void ShopPackElement::LoadRewards(const ShopIAPCsv& row) {
    std::vector<ResourceItem> rewards = row.GetRewards();
    if (amountTxt)
        amountTxt->Set(rewards.empty() ? std::string() : "x" + std::to_string(rewards.front().ResourceBigNumber.GetValueInInteger()));
    const auto hero = std::ranges::find(rewards, ResourceType::hero, &ResourceItem::ResourceType);
    const bool hasHero = figure && hero != rewards.end();
    if (figure) ShowHero(hasHero ? hero->ResourceId : 0);
    if (hasHero) rewards.erase(hero);
    if (swapBtn) swapBtn->Owner().SetActive(row.IsHaveReward(ResourceType::select_hero_in_shop) && Packs().CanSwapHero());
    if (contents) contents->JumpTo({_contentsPlace.x + (hasHero ? besideFigure : 0), _contentsPlace.y});
    if (!moduleShowRewards) return;
    constexpr size_t kInUsualList = 4;
    moduleShowRewards->Owner().SetSizeDelta(
        {rewards.size() > kInUsualList && wideRewards > 0 ? wideRewards : _rewardsSize.x, _rewardsSize.y});
    moduleShowRewards->InitData(rewards, true);
}

void ShopPackElement::ShowHero(int heroId) {
    figure->Owner().SetActive(heroId > 0);
    heroBtn->Owner().SetActive(heroId > 0);
    if (heroId <= 0) return;
    HeroLooks::ShowFigure(*figure, heroId);
    heroName->Set(HeroLooks::Name(heroId));
    heroBtn->onClick = [heroId] { PreviewService::ShowHero(heroId); };
}

void ShopPackElement::LoadPurchaseButton(const PlayerShop& pack) {
    const ShopIAPCsv& row = pack.PackData;
    const bool isOnItsWay = Singleton::Of<IAPService>().IsPurchasePending(row.gameProductId);
    const bool canBuy = pack.IsCanPurchaseByLimit();
    const bool isForAd = row.isFree && freeBtn;
    if (soldOutObj) soldOutObj->SetActive(!canBuy);
    if (freeBtn) freeBtn->Owner().SetActive(isForAd && canBuy);
    purchaseBtn->Owner().SetActive(!isForAd && (canBuy || !soldOutObj));
    purchaseBtn->SetData(isOnItsWay ? Localized("pack_on_its_way") : IAPHelper::GetPrice(row.gameProductId), canBuy && !isOnItsWay);
}

// Shows how long the pack is still sold; if it is sold out, when it is sold again; or how long what was bought still lasts.
void ShopPackElement::LoadRemainTime(const PlayerShop& pack) {
    if (!remainUi) return;
    const ShopIAPCsv& row = pack.PackData;
    const auto show = [this](Duration left, Action whenOver, std::string title = {}) {
        remainUi->Owner().SetActive(left > Duration() || whenOver);
        remainUi->SetData(left, std::move(whenOver), true, {}, std::move(title));
    };
    const bool isSoldOut = !pack.IsCanPurchaseByLimit();
    if (isSoldOut && row.resetType == ShopResetType::none) return show({}, {});
    if (ShopService::IsSurprisePack(row.packType))
        return show(Duration::FromSeconds(Packs().GetSurprisePackRemainTime(row.packType)), [this] { End(); });
    if (row.IsHaveTimeLimit()) return show(row.GetEndTime() - TimeService::CurrentTime(), [this] { End(); });
    if (row.resetType == ShopResetType::weekly && isSoldOut)
        return show(TimeService::GetNextWeekMidNightOfTime(pack.PackCreateTime) - TimeService::CurrentTime(), {}, Localized("pack_again"));
    if (row.packType == PackType::membership)
        return show(PlayerService::Of<MembershipService>().GetTimeRemain(), {}, Localized("pack_lasts"));
    const auto withoutAds = std::ranges::find(row.rewards, ResourceType::remove_ads, &ResourceItemCsv2::resourceType);
    const bool isForDays = withoutAds != row.rewards.end() && withoutAds->resourceValue > 0;
    const int64_t left = isForDays ? PlayerService::Of<AdsService>().GetRemoveAdRemainTime() : 0;
    show(Duration::FromSeconds(static_cast<double>(left)), {}, Localized("pack_lasts"));
}

void ShopPackElement::End() {  // hides the pack when its sale is over
    const Action whenOver = _onSaleOver;
    Owner().SetActive(false);
    if (whenOver) whenOver();
}

// ---------------------------------------------------------------- buying the pack

void ShopPackElement::OnClickPurchase() {
    const PlayerShop* pack = Pack();
    if (!pack) return;
    const ResultCode code = Packs().CanPurchase(group, pack->PackData.gameProductId);
    if (!code.IsSuccess()) return UIService::ShowLogicCodePopup(code.LogicCode);
    Purchase(pack->PackData).Forget();
}

Task<> ShopPackElement::Purchase(ShopIAPCsv pack) {
    const Ref<ShopPackElement> self = this;
    co_await Singleton::Of<IAPService>().PurchasePack(pack.gameProductId, Localized(pack.packName), Packs().GetChosenHero(pack));
    if (self && self->Owner().IsActive()) self->ReloadData();
}

void ShopPackElement::OnClickFree() {
    const PlayerShop* pack = Pack();
    if (!pack || !pack->PackData.isFree) return;
    const auto give = [product = pack->PackData.gameProductId](bool isWatched) {
        if (isWatched && Packs().CanPurchaseShopLimitedPack(product).IsSuccess()) Packs().OnPurchaseShopLimitedPack(product);
    };
    PlayerService::Of<AdsService>().ShowAd(give, AdPlacementType::shop_daily_free, "");
}

void ShopPackElement::OnClickSwap() {
    const auto choose = [self = Ref<ShopPackElement>(this)](int heroId) {
        Packs().SelectHeroInHeroPack(heroId);
        if (self) self->ReloadData();
    };
    UIService::OpenModal(
        modal_swap_hero, {ModalSwapHeroData{Packs().GetSelectedHeroInHeroPack(), Packs().GetPoolHeroInHeroPack(), choose}});
}

// ---------------------------------------------------------------- the shop's counter

void ShopCounter::PlayClip(const char* clip) {
    keeper->Player().Play(0, clip, false);
    keeper->Player().Queue(0, "idle", true);
}

void ShopCounter::Created() {
    bell->onClick = [this] { PlayClip("ring"); };
    for (const MessageId id : {MessageId::shop_bundle_purchase_success, MessageId::shop_limited_purchase_success,
             MessageId::shop_special_purchase_success, MessageId::shop_gem_purchase_success})
        Sub(this, id, [this](const Message&) { PlayClip("nod"); });
}

void ShopCounter::Enabled() {
    const std::string words = IAPService::Notice();
    sign->SetActive(!words.empty());
    notice->Set(words);
}
