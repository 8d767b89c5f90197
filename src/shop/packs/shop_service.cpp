#include "shop/packs/shop_service.h"

#include <algorithm>

#include "foundation/preferences.h"
#include "foundation/questions.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "shop/purchases/first_purchase_service.h"
#include "shop/purchases/iap_service.h"
#include "uikit/feature_gate.h"

namespace {

constexpr std::array kGroups = {ShopGroup::bundle, ShopGroup::special, ShopGroup::limited, ShopGroup::gem};
constexpr std::array kSurprisePacks = {PackType::surprise_gift_1, PackType::surprise_gift_2, PackType::surprise_gift_3};

HeroService& Heroes() { return PlayerService::Of<HeroService>(); }

// The name that a group of the shop's packs has in the log, and the message that is published when one of these packs has been bought.
struct GroupNames {
    const char* name;
    MessageId bought;
};
GroupNames GetGroupNames(ShopGroup group) {
    switch (group) {
        case ShopGroup::limited: return {"Limited Pack", MessageId::shop_limited_purchase_success};
        case ShopGroup::special: return {"Special Pack", MessageId::shop_special_purchase_success};
        case ShopGroup::gem: return {"Gems Pack", MessageId::shop_gem_purchase_success};
        default: return {"Bundle", MessageId::shop_bundle_purchase_success};
    }
}

// Whether a group sells products of this type. Some of the special packs are granted by the feature that they belong to.
bool IsSoldIn(ShopGroup group, IAPProductType type) {
    switch (group) {
        case ShopGroup::bundle: return type == IAPProductType::shop_bundle;
        case ShopGroup::limited: return type == IAPProductType::shop_limited;
        case ShopGroup::gem: return type == IAPProductType::shop_gems;
        default:
            return type == IAPProductType::shop_special || type == IAPProductType::membership ||
                   type == IAPProductType::mine_special_pack || type == IAPProductType::world_land_pack ||
                   type == IAPProductType::zodiac_pack || type == IAPProductType::ultimate_guardian_pack;
    }
}

// The rules that the features have set for their kinds of pack.
struct Rules {
    std::map<PackType, PackRule> byType;
};
const PackRule& RuleOf(PackType type) {
    static const PackRule none{};
    const auto& rules = Singleton::Of<Rules>().byType;
    const auto rule = rules.find(type);
    return rule == rules.end() ? none : rule->second;
}

// Only special packs are bought for good. Other groups go on selling packs of the same kind.
bool IsOwned(ShopGroup group, const PackRule& rule) { return group == ShopGroup::special && rule.isOwned && rule.isOwned(); }

void LogUnknownPack(ShopGroup group, const std::string& gameProductId) {
    LogHelper::LogError(std::string("[IAP] [SHOP] ") + GetGroupNames(group).name + " not have pack=" + gameProductId);
}

}  // namespace

ShopService::ShopService() : PlayerServiceOf("player_shop", &PlayerShopCollection::TimeRefreshDaily) {}

void ShopService::Initialize() {
    _shopData = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Shop::ShopDataConfig>();
    CreateOrLoadPlayerCollection();
    InitPacks();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void ShopService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    if (_shopData) InitPacks();
}

// ---------------------------------------------------------------- packs

void ShopService::InitPacks() {
    _packsUpdatedAt = TimeService::CurrentTime().UnixSeconds();
    bool hasChanged = false;
    for (const ShopGroup group : kGroups) RekeyById(GetRecord().Packs(group), &PlayerShop::PackId);
    for (const ShopGroup group : kGroups) hasChanged = UpdatePacks(group) || hasChanged;
    // An update may have taken the chosen hero out of the pack; a player who has already paid for the hero still gets him.
    int32_t& chosen = GetRecord().HeroSelectedInHeroPack;
    if (chosen > 0 && !IsPaidHeroPackUndelivered() &&
        std::ranges::none_of(_shopData->heroIdInHeroPacks, [&](const HeroIdInHeroPack& hero) { return hero.heroId == chosen; })) {
        chosen = -1;
        hasChanged = true;
    }
    if (hasChanged) SavePlayerCollection();
    _shopLimitedPackAds.clear();
    for (const auto& [id, row] : _shopData->limitedPacks)
        if (row.packType == PackType::ad) _shopLimitedPackAds.push_back(row.gameProductId);
}

bool ShopService::UpdatePacks(ShopGroup group) {
    const auto& schedule = Singleton::Of<ServerAdminLoadService>().BundleTimes();
    auto& packs = GetRecord().Packs(group);
    bool hasChanged = false;
    for (const auto& [id, row] : _shopData->Packs(group)) {
        const bool isNew = !packs.Contains(id);
        PlayerShop& pack = packs[id];
        pack.PackId = id;
        pack.PackData = row;
        int64_t start = 0;
        const BundleTime* sale = schedule.Find(row.packType);
        if (sale && sale->GetStartTime(TimeService::CurrentTime().UnixSeconds(), start)) {
            pack.PackData.startTime = start;
            pack.PackData.duration = sale->Duration;
        }
        const bool isOver = (row.resetType == ShopResetType::daily && TimeService::IsOnNewDay(pack.PackCreateTime)) ||
                            (row.resetType == ShopResetType::weekly && TimeService::IsOnNewWeek(pack.PackCreateTime));
        if (isOver) pack.OnRefresh();
        hasChanged = hasChanged || isNew || isOver;
    }
    return hasChanged;
}

void ShopService::OnNewDay() {
    DateTime& week = GetRecord().TimeRefreshWeekly;
    if (TimeService::IsOnNewWeek(week)) week = TimeService::TodayMidnight();
    InitPacks();
    Singleton::Of<NotificationService>().PushNotification(NotificationType::shop_limited);
}

std::vector<const PlayerShop*> ShopService::GetPacks(ShopGroup group) {
    std::vector<const PlayerShop*> all;
    for (const auto& [id, pack] : GetRecord().Packs(group)) all.push_back(&pack);
    return all;
}

bool ShopService::CanUse(const ResourceItemCsv2& reward) const {
    if (!ResourceService::CanGive(reward)) return false;
    return std::ranges::all_of(_shopData->places, [&](const FeatureThatUsesReward& place) {
        if (place.resourceType != reward.resourceType || (place.resourceId >= 0 && place.resourceId != reward.resourceId)) return true;
        return FeatureGate::IsOpen(place.featureType) && FeatureGate::HasView(place.page);
    });
}

void ShopService::SetRule(PackType type, PackRule rule) { Singleton::Of<Rules>().byType[type] = std::move(rule); }

bool ShopService::IsWithinSellingPeriod(const ShopIAPCsv& row) {
    if (IsSurprisePack(row.packType)) return GetSurprisePackRemainTime(row.packType) > 0 && CheckCanShowSurprisePack(row.packType);
    const DateTime now = TimeService::CurrentTime();
    // Packs of a season are sold only during it. All others are sold until they end, also before their start.
    return RuleOf(row.packType).feature == FeatureType::event_bundles ? row.IsSaleRunning(now)
                                                                      : !row.IsHaveTimeLimit() || now < row.GetEndTime();
}

bool ShopService::IsForSale(ShopGroup group, const PlayerShop& pack) {
    const ShopIAPCsv& row = pack.PackData;
    const PackRule& rule = RuleOf(row.packType);
    if (!pack.IsInTable() || !IsWithinSellingPeriod(row) || !FeatureGate::IsOpen(rule.feature) || IsOwned(group, rule)) return false;
    if (row.IsHaveReward(ResourceType::select_hero_in_shop) && !CanShowHeroPack()) return false;
    const IAPProductCsv* product =
        Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>().TryGetProductData(row.gameProductId);
    if (!product || !IsSoldIn(group, product->gameProductType) || !IAPConfirmService::CanGrant(product->gameProductType)) return false;
    return std::ranges::all_of(row.rewards, [this](const ResourceItemCsv2& reward) {
        const bool isOwned = reward.resourceType == ResourceType::hero && Heroes().IsHeroOwned(reward.resourceId);
        return !isOwned && CanUse(reward);
    });
}

ResultCode ShopService::CanPurchase(ShopGroup group, const std::string& gameProductId) {
    const ShopIAPCsv* row = _shopData->Find(group, gameProductId);
    if (!row) return LogicCode::SHOP_NOT_HAVE_PACK_DATA;
    if (const PackRule& rule = RuleOf(row->packType); IsOwned(group, rule)) return rule.refusal;
    const PlayerShop* pack = FindPack(group, row->id);
    const bool isLeft = row->limitNumber == ShopConstant::UNLIMIT_NUMBER || (pack ? pack->NumberBought : 0) < row->limitNumber;
    return isLeft ? LogicCode::SUCCESS : LogicCode::SHOP_PACK_BUY_REACH_LIMITED_NUMBER;
}

bool ShopService::CanBuy(ShopGroup group, const PlayerShop& pack) {
    const std::string& product = pack.PackData.gameProductId;
    return IsForSale(group, pack) && CanPurchase(group, product).IsSuccess() && !Singleton::Of<IAPService>().IsPurchasePending(product);
}

Duration ShopService::GetRemainTimeToDailyRefresh() {
    return TimeService::GetNextDayMidNightOfTime(GetRecord().TimeRefreshDaily) - TimeService::CurrentTime();
}
Duration ShopService::GetRemainTimeToWeeklyRefresh() {
    return TimeService::GetNextWeekMidNightOfTime(GetRecord().TimeRefreshWeekly) - TimeService::CurrentTime();
}

ShowNotificationType ShopService::GetShowNotificationTypeShopLimted() {
    if (!FeatureGate::IsOpen(FeatureType::shop)) return ShowNotificationType::none;
    const bool isWaiting =
        std::ranges::any_of(_shopLimitedPackAds, [this](const std::string& id) { return CanPurchaseShopLimitedPack(id).IsSuccess(); });
    return isWaiting ? ShowNotificationType::ad : ShowNotificationType::none;
}

// ---------------------------------------------------------------- what was bought

ResourceItem ShopService::GetGemsInsteadOfHero() const {
    int dearest = 0;
    Player::HeroUnlockConditionCsv price;
    for (const auto& hero : Heroes().GetAllHeroesDetails())
        if (Heroes().GetHeroUnlockCondition(hero.id, price) && price.spentMoneyType == MoneyType::gem)
            dearest = std::max(dearest, price.spentQuantity);
    return {MoneyType::gem, BigNumber(UnitType::normal, dearest)};
}

std::vector<ResourceItem> ShopService::GiveGoods(
    const std::vector<ResourceItem>& goods, EarnSource source, const std::string& id, const Payment& payment) const {
    std::vector<ResourceItem> items = ResourceService::GetRewardConverted(goods);
    for (ResourceItem& item : items)
        if (item.ResourceType == ResourceType::hero && (item.ResourceId <= 0 || Heroes().IsHeroOwned(item.ResourceId)))
            item = GetGemsInsteadOfHero();
    ResourceService::AddAll(items, source, id, ResourceFromType::iap, payment);
    Heroes().RememberBoughtHeroes(items);
    return items;
}

bool ShopService::OnPurchase(ShopGroup group, const std::string& gameProductId, const Payment& payment) {
    const ShopIAPCsv* row = _shopData->Find(group, gameProductId);
    if (!row) {
        LogUnknownPack(group, gameProductId);
        return false;
    }
    GetRecord().OnPurchasePack(group, row->id);
    if (const auto hero = static_cast<int32_t>(payment.Chosen["hero"].AsInt()); hero > 0) GetRecord().HeroSelectedInHeroPack = hero;
    const std::vector<ResourceItem> rewards = GiveGoods(row->GetRewards(), EarnSource::shop, gameProductId, payment);
    UIService::ShowRewards(rewards, true, group == ShopGroup::bundle, false);
    SavePlayerCollection();
    if (IsSurprisePack(row->packType)) OnPurchaseSurpriseGiftPackSuccess(row->packType);
    Pub(this, GetGroupNames(group).bought, row->id);
    Singleton::Of<NotificationService>().PushNotification(NotificationType::shop_limited);
    return true;
}

const PaidPurchase* ShopService::FindPurchase(const std::string& number) {
    const auto& purchases = GetRecord().Purchases;
    const auto found = std::ranges::find(purchases, number, &PaidPurchase::Number);
    return found == purchases.end() ? nullptr : &*found;
}

void ShopService::KeepPurchase(PaidPurchase purchase) {
    GetRecord().KeepPurchase(std::move(purchase));
    SavePlayerCollection();
}

bool ShopService::SaveToDiskNow() {
    Singleton::Of<PlayerSaveLoadService>().ForceSaveAll(false);
    return !PlayerSaveLoadService::Slot("player_shop").IsDeviceWritePending() && GetSaveStore().Flush();
}

// ---------------------------------------------------------------- offers outside the shop

bool ShopService::HasOffer(PackType type) {
    return std::ranges::any_of(
        GetShopBundlePacks(), [&](const PlayerShop* pack) { return pack->PackData.packType == type && CanBuy(ShopGroup::bundle, *pack); });
}

bool ShopService::ShowsOfferToday(PackType type) {
    auto& shown = GetRecord().OffersShown;
    const DateTime* last = shown.Find(type);
    if ((last && !TimeService::IsOnNewDay(*last)) || !HasOffer(type)) return false;
    shown[type] = TimeService::CurrentTime();
    SavePlayerCollection();
    return true;
}

// ---------------------------------------------------------------- the first purchase

void ShopService::SetFirstPurchase() {
    GetRecord().IsFirstPurchase = true;
    SavePlayerCollection();
    Singleton::Of<FirstPurchaseService>().RegisterEvent();
}

void ShopService::SetShowFirstPurchase(bool value) {
    GetRecord().IsFirstShowFirstPurchase = value;
    SavePlayerCollection();
}

std::vector<ResourceItem> ShopService::ClaimFirstPurchase() {
    GetRecord().IsClaimedFirstPurchase = true;
    SavePlayerCollection();
    const std::vector<ResourceItem> rewards = GiveGoods(ToResourceItems(_shopData->firstPurchaseRewards), EarnSource::first_purchase, "");
    Pub(this, MessageId::on_claim_first_purchase);
    return rewards;
}

// ---------------------------------------------------------------- the hero pack

int ShopService::GetFirstHeroInPool(HeroService& heroes) const {
    for (const HeroIdInHeroPack& hero : _shopData->heroIdInHeroPacks)
        if (!heroes.IsHeroOwned(hero.heroId)) return hero.heroId;
    return -1;
}

int ShopService::GetSelectedHeroInHeroPack() {
    const int selected = GetRecord().HeroSelectedInHeroPack;
    return selected > 0 && !Heroes().IsHeroOwned(selected) ? selected : GetFirstHeroInPool(Heroes());
}

engine::Value ShopService::GetChosenHero(const ShopIAPCsv& pack) {
    if (!pack.IsHaveReward(ResourceType::select_hero_in_shop)) return {};
    return engine::Value::Map{{"hero", GetSelectedHeroInHeroPack()}};
}

std::vector<int> ShopService::GetPoolHeroInHeroPack() {
    std::vector<int> pool;
    for (const HeroIdInHeroPack& hero : _shopData->heroIdInHeroPacks)
        if (!Heroes().IsHeroOwned(hero.heroId)) pool.push_back(hero.heroId);
    return pool;
}

bool ShopService::CanShowHeroPack() { return GetFirstHeroInPool(Heroes()) > 0; }

bool ShopService::IsPaidHeroPackUndelivered() const {
    return std::ranges::any_of(_shopData->bundles, [](const ShopIAPCsv& row) {
        return row.IsHaveReward(ResourceType::select_hero_in_shop) && Singleton::Of<IAPService>().IsPurchasePending(row.gameProductId);
    });
}

bool ShopService::CanSwapHero() { return GetPoolHeroInHeroPack().size() > 1 && !IsPaidHeroPackUndelivered(); }

void ShopService::SelectHeroInHeroPack(int heroId) {
    if (!CanSwapHero()) return;
    GetRecord().HeroSelectedInHeroPack = heroId;
    SavePlayerCollection();
}

bool ShopService::IsHeroInShopBundle(int heroId) const {
    return std::ranges::any_of(_shopData->bundles, [heroId](const ShopIAPCsv& row) {
        return row.packType == PackType::hero &&
               std::ranges::any_of(row.rewards, [heroId](const ResourceItemCsv2& reward) { return reward.IsHero(heroId); });
    });
}

// ---------------------------------------------------------------- surprise parcels

float ShopService::GetSurprisePackStartTime(PackType type) {
    switch (type) {
        case PackType::surprise_gift_1: return ShopConstant::SURPRISE_GIFT_1_START_TIME;
        case PackType::surprise_gift_2: return ShopConstant::SURPRISE_GIFT_2_START_TIME;
        case PackType::surprise_gift_3: return ShopConstant::SURPRISE_GIFT_3_START_TIME;
        default: return ShopConstant::SURPRISE_GIFT_TIME_NONE;
    }
}

bool ShopService::CheckCanShowSurprisePack(PackType type) {
    if (!GetRecord().IsSurprisePackShowed(type)) {
        const auto player = PlayerSaveLoadService::AuthCollection().GetSnapshot();
        return player && static_cast<float>(player->PlayerOnlineTime) >= GetSurprisePackStartTime(type);
    }
    if (GetSurprisePackRemainTime(type) <= 0) return false;
    for (const PlayerShop* pack : GetShopBundlePacks())
        if (pack->PackData.packType == type) return pack->IsCanPurchaseByLimit();
    return true;
}

bool ShopService::CanShowSurpriseGiftActivity() {
    return std::ranges::any_of(GetShopBundlePacks(), [this](const PlayerShop* pack) {
        return IsSurprisePack(pack->PackData.packType) && CheckCanShowSurprisePack(pack->PackData.packType);
    });
}

void ShopService::OnActiveSurprisePack(PackType type) {
    const auto row = std::ranges::find(_shopData->bundles, type, &ShopIAPCsv::packType);
    if (row == _shopData->bundles.end()) return;
    GetRecord().SetSurprisePackRemainTime(type, static_cast<float>(row->duration));
    SavePlayerCollection();
    Pub(this, MessageId::active_surprise_pack);
}

void ShopService::OnPurchaseSurpriseGiftPackSuccess(PackType type) {
    LogHelper::Log("On Purchase Pack: " + std::string(engine::EnumName(type)));
    GetRecord().SetSurprisePackRemainTime(type, 0);
    SavePlayerCollection();
    Pub(this, MessageId::on_purchased_surprise_gift);
}

bool ShopService::CheckEndTimeAllSurprisePacks() {
    return std::ranges::none_of(kSurprisePacks, [this](PackType type) { return GetSurprisePackRemainTime(type) > 0; });
}

void ShopService::UpdateRealTime(float) {
    for (const PackType type : kSurprisePacks) UpdateSurprisePack(type, SingleBehaviour::Of<TimeUpdateService>().SecondsSinceLastTick());
    const bool wasAhead = TimeService::CurrentTime().UnixSeconds() < _packsUpdatedAt;  // a clock that was ahead has been put right
    if (wasAhead || HasPackSellingPeriodBegun()) InitPacks();
}

// Whether one of the operators' sales, which may start at any hour, has begun since InitPacks last ran.
bool ShopService::HasPackSellingPeriodBegun() const {
    const int64_t now = TimeService::CurrentTime().UnixSeconds();
    int64_t start = 0;
    for (const auto& [type, sale] : Singleton::Of<ServerAdminLoadService>().BundleTimes())
        if (sale.GetStartTime(now, start) && start > _packsUpdatedAt) return true;
    return false;
}

void ShopService::UpdateSurprisePack(PackType type, float seconds) {
    const float left = GetSurprisePackRemainTime(type);
    if (left > 0) {
        const float now = std::max(0.f, left - seconds);
        GetRecord().SetSurprisePackRemainTime(type, now);
        now == 0 ? SavePlayerCollection() : SaveWithNextChange();
        if (now == 0 && CheckEndTimeAllSurprisePacks()) Pub(this, MessageId::end_surprise_gift);
        return;
    }
    if (GetRecord().IsSurprisePackShowed(type)) return;
    float& timer = _secondsToSurprisePackCheck[static_cast<size_t>(type) - static_cast<size_t>(PackType::surprise_gift_1)];
    timer -= seconds;
    if (timer > 0) return;
    timer = kCheckEvery;
    if (CheckCanShowSurprisePack(type)) OnActiveSurprisePack(type);
}
