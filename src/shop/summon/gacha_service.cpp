#include "shop/summon/gacha_service.h"

#include <algorithm>

#include "analytics/tool_tracking_service.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "heroes/gear/gear_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"
#include "uikit/feature_gate.h"

// The names that other parts of the game have for a pool.
struct PoolNames {
    SpendSource spend;
    EarnSource earn;  // for reports: where a thing that was drawn from the pool comes from
    AdPlacementType ad;
    FeatureType feature;
};
static const PoolNames& Names(GachaType type) {
    static constexpr PoolNames names[] = {{SpendSource::gacha_item, EarnSource::gacha_item, AdPlacementType::gacha_item, FeatureType::item},
        {SpendSource::gacha_skill, EarnSource::gacha_skill, AdPlacementType::gacha_skill, FeatureType::skill},
        {SpendSource::gacha_pet, EarnSource::gacha_pet, AdPlacementType::gacha_pet, FeatureType::pet}};
    return names[static_cast<size_t>(type)];
}

static constexpr std::array kPools = {GachaType::gear, GachaType::skill, GachaType::pet};

GachaService::GachaService() : PlayerServiceOf("player_gacha", &PlayerGachaCollection::TimeRefresh, NewDayTrigger::AtMidnight) {}

AdPlacementType GachaService::GetAdPlacement(GachaType type) { return Names(type).ad; }
FeatureType GachaService::GetFeature(GachaType type) { return Names(type).feature; }

void GachaService::Initialize() {
    _config = &Gacha::GachaConfigData::Load();
    CreateOrLoadPlayerCollection();
    const auto add = [this](GachaType pool, ResourceType kind, const auto& idsByRarity) {
        for (const auto& [rarity, ids] : idsByRarity)
            for (const int id : ids) _items[static_cast<size_t>(pool)][rarity].emplace_back(kind, id, 1);
    };
    add(GachaType::gear, ResourceType::gear_weapon, Gear::GearConfigData::Load().GetRarityData(GearType::weapon));
    add(GachaType::gear, ResourceType::gear_armor, Gear::GearConfigData::Load().GetRarityData(GearType::armor));
    add(GachaType::skill, ResourceType::skill, Skill::SkillConfigData::Load().GetSkillRarityData());
    add(GachaType::pet, ResourceType::pet, Pet::PetConfigData::Load().GetPetRarityData());
    Listen(MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::gem) _redDot.Push();
    });
    _redDot.Push();
}

// ---------------------------------------------------------------- drawing

// Where the pool has nothing of the drawn rarity, one of its rarest things is given.
std::vector<ResourceItem> GachaService::DrawItems(GachaType type, const Gacha::GachaRateConfig& rates, int number) const {
    const auto& pool = _items[static_cast<size_t>(type)];
    std::vector<ResourceItem> drawn;
    for (int i = 0; i < number && !pool.empty(); ++i) {
        const auto ofRarity = pool.find(rates.GetRarityGacha());
        drawn.push_back(engine::Game::Current().GetRandom().Pick(ofRarity == pool.end() ? pool.rbegin()->second : ofRarity->second));
    }
    return drawn;
}

bool GachaService::IsOwned(const ResourceItem& item) {
    const auto isOwnedGear = [&](GearType type) { return PlayerService::Of<GearService>().Ladder(type).IsOwned(item.ResourceId); };
    switch (item.ResourceType) {
        case ResourceType::gear_weapon: return isOwnedGear(GearType::weapon);
        case ResourceType::gear_armor: return isOwnedGear(GearType::armor);
        case ResourceType::skill: return PlayerService::Of<SkillService>().IsOwnedSkill(item.ResourceId);
        default: return PlayerService::Of<PetService>().IsOwnedPet(item.ResourceId);
    }
}

std::vector<GachaResourceData> GachaService::Summon(
    GachaType type, int number, const char* sourceId, ResourceFromType from, const BigNumber& price) {
    const int before = GetNumberOfGacha(type);
    int left = 0;
    const std::vector<ResourceItem> drawn = DrawItems(type, _config->GetGachaRateConfig(GetLevelGacha(before, left)), number);

    std::vector<GachaResourceData> results;
    std::vector<RarityEnum> rarities;
    for (const ResourceItem& item : drawn) {
        const bool isRepeated = std::ranges::any_of(results, [&](const GachaResourceData& r) { return r.ResourceItem == item; });
        results.push_back({item, !isRepeated && !IsOwned(item)});
        rarities.push_back(RarityService::GetRarity(item.ResourceType, item.ResourceId));
    }
    PlayerGacha& pool = GetRecord().GetOrAdd(type);
    pool.NumberOfGacha += number;
    pool.Level = GetLevelGacha(pool.NumberOfGacha, left);
    SavePlayerCollection();
    ResourceService::AddAll(drawn, Names(type).earn, sourceId, from);

    Pub(this, MessageId::rate_us_summon_item_rarity, rarities);
    Pub(this, MessageId::on_gacha_success, GachaMessage{type, number});
    ToolTrackingService::TrackEvent("item_summon", {engine::EnumName(type), price.GetValueInInteger(), number});
    return results;
}

// ---------------------------------------------------------------- for gems

bool GachaService::CanPay(const Gacha::GachaPriceConfig& price) {
    return PlayerService::Of<MoneyService>().IsHaveEnoughMoney(price.moneyType, price.GetPrice());
}

ResultCode GachaService::GachaForMoney(
    GachaType type, const Gacha::GachaPriceConfig& price, int number, const char* sourceId, std::vector<GachaResourceData>& results) {
    results.clear();
    if (!CanPay(price)) return LogicCode::NOT_ENOUGH_RESOURCES;
    PlayerService::Of<MoneyService>().SubMoney(price.moneyType, price.GetPrice(), Names(type).spend, sourceId);
    results = Summon(type, number, sourceId, ResourceFromType::normal, price.GetPrice());
    _redDot.Push();
    return LogicCode::SUCCESS;
}

ResultCode GachaService::GachaNormal(GachaType type, std::vector<GachaResourceData>& results) {
    return GachaForMoney(type, _config->GetPriceNormalGacha(), _config->NumberOfGachaNormal(), GachaSourceId::GACHA_11, results);
}

ResultCode GachaService::GachaPremium(GachaType type, std::vector<GachaResourceData>& results) {
    return GachaForMoney(type, _config->GetPricePremiumGacha(), _config->NumberOfGachaPremium(), GachaSourceId::GACHA_35, results);
}

// ---------------------------------------------------------------- for an ad

AdLimit GachaService::AdsOf(GachaType type) {
    PlayerGacha& pool = GetRecord().GetOrAdd(type);
    return {_config->MaxNumberOfWatchAds(), pool.NumberOfWatchAd, Duration::FromSeconds(60 * GachaConstant::MINUTES_BETWEEN_ADS),
        pool.NextTimeWatchAd, AdLimit::ReadyMoment::AfterPauseEnd};
}

int GachaService::GetNumberOfGachaAd(GachaType type) {
    return std::min(
        GetRecord().GetPlayerGachaData(type).WatchAdLevel + _config->NumberOfGachaByAdsMin(), GachaConstant::MAX_GACHA_AD_LEVEL);
}

void GachaService::GachaByAds(GachaType type, std::vector<GachaResourceData>& results) {
    const int number = GetNumberOfGachaAd(type);
    AdsOf(type).CountAd();
    int32_t& level = GetRecord().GetOrAdd(type).WatchAdLevel;
    level = std::min(level + 1, GachaConstant::MAX_GACHA_AD_LEVEL);
    results = Summon(type, number, GachaSourceId::GACHA_ADS, ResourceFromType::ads, {});
    _redDot.Push();
}

// ---------------------------------------------------------------- days and red dots

void GachaService::OnNewDay() {
    GetRecord().RefreshNumberOfWatchAds();
    _redDot.Push();
}

ShowNotificationType GachaService::GetShowNotificationType() {
    if (!FeatureGate::IsOpen(FeatureType::shop)) return ShowNotificationType::none;
    for (const GachaType type : kPools) {
        if (!FeatureGate::IsOpen(GetFeature(type))) continue;
        if (CanGachaPremium()) return ShowNotificationType::dot;
        if (IsOfAnotherDay() || CheckCanWatchAd(type).IsSuccess()) return ShowNotificationType::ad;
    }
    return ShowNotificationType::none;
}

bool GachaService::IsHaveADInCountDown() {
    return std::ranges::any_of(kPools, [this](GachaType type) { return AdsOf(type).IsCoolingDown(); });
}

void GachaService::RefreshNumberOfWatchAds() {
    GetRecord().RefreshNumberOfWatchAds();
    SavePlayerCollection();
}

void GachaService::CheatLevelGacha(GachaType type, int level) {
    PlayerGacha& pool = GetRecord().GetOrAdd(type);
    pool.Level = level;
    pool.NumberOfGacha = _config->GetPullsToReachLevel(level);
    SavePlayerCollection();
}

// ---------------------------------------------------------------- chests

std::vector<ResourceItem> GachaChestService::GetResourceItems(int id) {
    const int number = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<GachaChest::GachaChestConfigData>().GetAmountGacha(id);
    auto& gacha = PlayerService::Of<GachaService>();
    const Gacha::GachaRateConfig& rates = gacha.GachaConfigData().GetGachaRateConfig(gacha.GetMaxLevelGacha());
    std::vector<ResourceItem> items;
    for (int i = 0; i < number; ++i)
        std::ranges::move(gacha.DrawItems(engine::Game::Current().GetRandom().Pick(kPools), rates, 1), std::back_inserter(items));
    return ResourceService::CombineResources(items);
}
