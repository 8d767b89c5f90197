#include "growth/boosters/booster_service.h"

#include <algorithm>
#include <cmath>

#include "analytics/trackers.h"
#include "foundation/load_resource_service.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"

static AdsService& VideoAds() { return PlayerService::Of<AdsService>(); }

// ---------------------------------------------------------------- the record

PlayerBooster PlayerBoosterCollection::GetPlayerBooster(int id) const {
    const PlayerBooster* booster = BoosterMap.Find(id);
    return booster ? *booster : PlayerBooster{.Id = id};
}

void PlayerBoosterCollection::OnReceiveBuff(int buffId, float timeUse) {
    PlayerBooster& booster = BoosterMap[buffId];
    booster.Id = buffId;
    booster.RemainTimeUse = timeUse;
    if (booster.NumberUseBuff + 1 < BoosterConstant::NUMBER_REQUIRE_PER_LEVEL) {
        ++booster.NumberUseBuff;
    } else if (booster.Level < BoosterConstant::MAX_LEVEL) {
        booster.NumberUseBuff = 0;
        FirebaseUpgradePowerTracker::LogUpgradeBooster(buffId, ++booster.Level);
    }
}

bool PlayerBoosterCollection::SubTimeUseBuff(float timeSub, bool& haveBuffOutOfTime) {
    bool wasRunning = false;
    haveBuffOutOfTime = false;
    for (auto& [id, booster] : BoosterMap) {
        if (!booster.IsRunning()) continue;
        wasRunning = true;
        booster.RemainTimeUse = std::max(0.f, booster.RemainTimeUse - timeSub);
        haveBuffOutOfTime |= !booster.IsRunning();
    }
    return wasRunning;
}

// ---------------------------------------------------------------- using boosters

BoosterService::BoosterService() : PlayerServiceOf("player_booster") {}

void BoosterService::Initialize() {
    _boosterConfigData = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Booster::BoosterConfigData>();
    CreateOrLoadPlayerCollection();
    ReloadBoosterBuffSummary();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void BoosterService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    ReloadBoosterBuffSummary();
}

void BoosterService::MendRecord(PlayerBoosterCollection& record) {
    RekeyById(record.BoosterMap, &PlayerBooster::Id);
    for (auto& [id, booster] : record.BoosterMap) {
        booster.Level = std::clamp(booster.Level, BoosterConstant::DEFAULT_LEVEL, BoosterConstant::MAX_LEVEL);
        booster.NumberUseBuff = std::clamp(booster.NumberUseBuff, 0, BoosterConstant::NUMBER_REQUIRE_PER_LEVEL - 1);
        booster.RemainTimeUse =
            std::isfinite(booster.RemainTimeUse) ? std::min(booster.RemainTimeUse, static_cast<float>(_boosterConfigData->duration)) : 0;
    }
}

void BoosterService::ReloadBoosterBuffSummary() {
    _boosterAffectingSummary.clear();
    for (const auto& [id, booster] : GetRecord().BoosterMap)
        if (const BoosterBuffConfigCsv* row = booster.IsRunning() ? _boosterConfigData->Find(id) : nullptr)
            _boosterAffectingSummary.push_back(row->ToEffectData(booster.Level));
}

void BoosterService::SaveAndPublish() {
    ReloadBoosterBuffSummary();
    SavePlayerCollection();
    Pub(this, MessageId::booster_trigger_change);
    Singleton::Of<NotificationService>().PushNotification(NotificationType::booster);
}

ResultCode BoosterService::OnReceiveBooster(int id) {
    if (GetPlayerBooster(id).IsRunning()) return LogicCode::BOOSTER_IS_IN_USE_TIME;
    GetRecord().OnReceiveBuff(id, static_cast<float>(_boosterConfigData->duration));
    SaveAndPublish();
    Pub(this, MessageId::booster_receive);
    return LogicCode::SUCCESS;
}

bool BoosterService::CanGetFree(int boosterId) {
    return std::ranges::find(GetRecord().BoosterGetFree, boosterId) == GetRecord().BoosterGetFree.end();
}

ResultCode BoosterService::GetBoosterFree(int boosterId) {
    if (!CanGetFree(boosterId)) return LogicCode::FAILED;
    if (GetPlayerBooster(boosterId).IsRunning()) return LogicCode::BOOSTER_IS_IN_USE_TIME;
    GetRecord().BoosterGetFree.push_back(boosterId);
    return OnReceiveBooster(boosterId);
}

void BoosterService::HandleOnWatchAds(int boosterId, std::function<void(bool)> callback) {
    VideoAds().ShowAd(
        [boosterId, callback](
            bool isWatched) { callback(isWatched && PlayerService::Of<BoosterService>().OnReceiveBooster(boosterId).IsSuccess()); },
        AdPlacementType::booster, "");
}

void BoosterService::OnUnlockAutoBooster() {
    GetRecord().UnlockAutoBooster = true;
    SavePlayerCollection();
}

void BoosterService::OnClickBoosterMainMenu() {
    ++GetRecord().BoosterMainMenuClickTime;
    SavePlayerCollection();
}

// ---------------------------------------------------------------- time

void BoosterService::UpdateRealTime(float) { ShortenRunningBoosters(SingleBehaviour::Of<TimeUpdateService>().SecondsSinceLastTick()); }

void BoosterService::ShortenRunningBoosters(float seconds) {
    bool ranOut;
    if (GetRecord().SubTimeUseBuff(seconds, ranOut)) SaveWithNextChange();
    if (RenewAutoBoosters() || ranOut) SaveAndPublish();
}

bool BoosterService::RenewAutoBoosters() {
    bool hasTaken = false;
    if (!GetRecord().UnlockAutoBooster) return false;
    for (const BoosterBuffConfigCsv& row : _boosterConfigData->buffs) {
        if (GetPlayerBooster(row.id).IsRunning()) continue;
        GetRecord().OnReceiveBuff(row.id, static_cast<float>(_boosterConfigData->duration));
        VideoAds().IncreaseNumberWatchAds();
        Pub(this, MessageId::booster_receive);
        Pub(this, MessageId::watch_ads_succeed, std::string(engine::EnumName(AdPlacementType::booster)));
        hasTaken = true;
    }
    return hasTaken;
}

ShowNotificationType BoosterService::GetShowNotificationType() {
    if (!FeatureGate::IsOpen(FeatureType::booster)) return ShowNotificationType::none;
    for (const auto& type : engine::EnumMembers<BoosterType>())
        if (!GetPlayerBooster(type.value).IsRunning()) return CanGetFree(type.value) ? ShowNotificationType::dot : ShowNotificationType::ad;
    return ShowNotificationType::none;
}

// ---------------------------------------------------------------- the VIP level

void BoosterVipService::Initialize() {
    _configData = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Booster::BoosterVipConfigData>();
    InitializeLevel();
    Listen(MessageId::watch_ads_succeed, [this](const Message&) { HandleOnWatchAdSucceed(); });
}

int BoosterVipService::GetNumberWatchAds() const { return VideoAds().NumberWatchAds(); }

bool BoosterVipService::TryLevelUp() {
    const int needed = GetNumberAdsRequired(_level + 1);
    if (needed <= GetNumberAdsRequired(_level) || GetNumberWatchAds() < needed) return false;  // a level has to need more ads than the last
    ++_level;
    return true;
}

void BoosterVipService::InitializeLevel() {
    _level = 0;
    while (TryLevelUp()) {}
    InitializeEffect();
}

void BoosterVipService::InitializeEffect() {
    _effects.clear();
    for (const BoosterVipEffectDataCsv& row : _configData->effects) _effects.push_back(row.GetEffectData(_level));
}

void BoosterVipService::HandleOnWatchAdSucceed() {
    if (TryLevelUp()) {
        InitializeEffect();
        Pub(this, MessageId::booster_vip_level_up);
    }
    Pub(this, MessageId::booster_vip_update);
}

Stats BoosterVipService::GetEffectsByStats() const {
    Stats stats;
    for (const BoosterVipEffectDataCsv& row : _configData->effects)
        stats.AddStat(row.statType, BigNumber(UnitType::normal, row.GetValue(_level)));
    return stats;
}
