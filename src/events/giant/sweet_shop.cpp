// The parts of EventAngryGiantService for the sweet shop, which takes only candy, and for the special pack.
#include <algorithm>

#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/utility_game.h"
#include "heroes/hero_service.h"
#include "shop/packs/shop_service.h"
#include "uikit/ads_service.h"

using namespace EventAngryGiant;

static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
static BigNumber ToBigNumber(int amount) { return {UnitType::normal, amount}; }

// Draws new goods for the sweet shop.
void EventAngryGiantService::CreateAndCalculateShopDailyReward() {
    const auto drawn = Data().GetNewShopDailyRewardData(EventAngryGiantConstant::SHOP_DAILY_ITEM_NUMBER);
    GetRecord().ShopDailyItems = DayStall::MakeItems<PlayerEventAngryGiantShopItem>(drawn, &AngryGiantShopRewardCsv::candyCost);
}

// Whether new goods are free now, cost an ad, or are used up for today.
RefreshShopType EventAngryGiantService::GetRefreshShopType() {
    if (GetRecord().ShopRefreshItemNumber < MaxNumberShopRefreshFree()) return RefreshShopType::Free;
    return ShopAds().IsUsedUp() ? RefreshShopType::None : RefreshShopType::Ad;
}

// Renews the shop's goods if the player may do so today: free of charge, or after an ad.
void EventAngryGiantService::OnShopRefreshDailyItems(std::function<void(ResultCode)> callback) {
    if (!UtilityGame::CheckInternetConnection()) return callback(LogicCode::NEED_CONNECT_INTERNET);
    const RefreshShopType type = GetRefreshShopType();
    if (type == RefreshShopType::None) return callback(LogicCode::EVENT_ANGRY_GIANT_MAX_TIME_REFRESH_SHOP);
    if (type == RefreshShopType::Free) return ShopRefreshDailyItems(type), callback(LogicCode::SUCCESS);
    PlayerService::Of<AdsService>().ShowAd(
        [this, callback = std::move(callback)](bool isWatched) {
            if (isWatched) ShopRefreshDailyItems(RefreshShopType::Ad);
            callback(LogicCode::SUCCESS);
        },
        AdPlacementType::angry_giant_refresh_shop, "");
}

// Replaces the shop's goods, and counts that as one of today's free refreshes or as one for an ad.
void EventAngryGiantService::ShopRefreshDailyItems(RefreshShopType refreshShopType) {
    if (refreshShopType == RefreshShopType::None) return;
    if (refreshShopType == RefreshShopType::Ad) ShopAds().CountAd();
    else ++GetRecord().ShopRefreshItemNumber;
    CreateAndCalculateShopDailyReward();
    SavePlayerCollection();
}

ResultCode EventAngryGiantService::OnShopDailyItemPurchase(int itemSlot) {
    if (!UtilityGame::CheckInternetConnection()) return LogicCode::NEED_CONNECT_INTERNET;
    PlayerEventAngryGiantShopItem* slot = GetRecord().GetShopDailyItem(itemSlot);
    if (!slot || !slot->HasItem()) return LogicCode::EVENT_ANGRY_GIANT_SHOP_ITEM_DAILY_NOT_HAVE;
    if (slot->IsSold) return LogicCode::EVENT_ANGRY_GIANT_SHOP_ITEM_DAILY_ALREADY_SOLD;
    if (!Money().IsHaveEnoughMoney(MoneyType::candy, slot->CandyCost)) return LogicCode::NOT_ENOUGH_RESOURCES;
    slot->IsSold = true;
    SavePlayerCollection();
    const ResourceItem& item = slot->ItemSelling;
    SWEET_SHOP.Sell(item, slot->CandyCost, fmt::format("{}-{}", engine::EnumName(item.ResourceType), item.ResourceId));
    return LogicCode::SUCCESS;
}

ResultCode EventAngryGiantService::OnBuyHero() {
    const AngryGiantShopHeroCsv& offer = GetShopHeroCsv();
    if (PlayerService::Of<HeroService>().IsHeroOwned(offer.heroId)) return LogicCode::EVENT_ANGRY_GIANT_SHOP_ITEM_DAILY_ALREADY_SOLD;
    if (offer.heroId <= 0) return LogicCode::EVENT_ANGRY_GIANT_SHOP_ITEM_DAILY_NOT_HAVE;
    if (!Money().IsHaveEnoughMoney(MoneyType::candy, offer.cost)) return LogicCode::NOT_ENOUGH_RESOURCES;
    Money().SubMoney(MoneyType::candy, ToBigNumber(offer.cost), SpendSource::angry_giant_shop, std::to_string(offer.heroId));
    const ResourceItem hero(ResourceType::hero, offer.heroId, 1);
    ResourceService::Add(hero, EarnSource::angry_giant_event_shop, {});
    UIService::ShowReward(hero);
    return LogicCode::SUCCESS;
}

// Runs when the player has paid for the special pack: turns its benefits on, gives the keys, and shows both.
void EventAngryGiantService::OnPurchaseSpecialPack(const std::string& productId) {
    GetRecord().IsPurchaseSpecialPack = true;
    SavePlayerCollection();
    const ResourceItem keys(MoneyType::event_angry_giant_key, ToBigNumber(Data().specialPackBonus.bonusKey));
    ResourceService::Add(keys, EarnSource::shop, productId, ResourceFromType::iap);
    const ShopIAPCsv* pack = PlayerService::Of<ShopService>().ShopData().Find(ShopGroup::special, productId);
    std::vector<ResourceItem> shown = pack ? pack->GetRewards() : std::vector<ResourceItem>();
    shown.push_back(keys);
    UIService::ShowRewards(shown);
    Pub(this, MessageId::shop_special_purchase_success, pack ? pack->id : 0);
}
