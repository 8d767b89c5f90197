#include "uikit/ads_service.h"

#include <algorithm>

#include "analytics/attribution.h"
#include "foundation/game_speed.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/ui/ui_service.h"
#include "uikit/app_lovin_controller.h"

// ---------------------------------------------------------------- the record

void PlayerAdsCollection::AddRemoveAdActive(int dayAdd, const Payment& payment) {
    RemoveAdActiveStatus = true;
    if (IsWithoutAdsForever()) return;
    if (dayAdd != AdConstant::INFINITY_DURATION) return TimeWithoutAds().Add(int64_t{dayAdd} * TimeConstant::SECONDS_OF_ONE_DAY, payment);
    RemoveAdActiveTime = TimeService::CurrentTime();
    RemoveAdDuration = AdConstant::INFINITY_DURATION;
}

// ---------------------------------------------------------------- the service

AdsService::AdsService() : PlayerServiceOf("player_ads", &PlayerAdsCollection::RefreshNewDayTime) {}

void AdsService::InitializeMaxSdk(outside::RewardedAds::Settings settings, std::function<void()> onInitialized) {
    Singleton::Of<AppLovinController>().Initialize(std::move(settings), std::move(onInitialized));
}

void AdsService::Initialize() {
    _adsConfigData = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Ads::AdsConfigData>();
    CreateOrLoadPlayerCollection();
    SetTimeScale();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void AdsService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    SetTimeScale();
}

// Keeps the counters between 0 and a million: no player watches more ads, and none of them can overflow.
void AdsService::MendRecord(PlayerAdsCollection& record) {
    for (int32_t* count : {&record.AdCount, &record.FirstAdBonusCount, &record.MovableAdCount}) *count = std::clamp(*count, 0, 1'000'000);
}

// ---------------------------------------------------------------- ads

void AdsService::ShowAd(const Callback& callback, AdPlacementType placement, std::string_view placementParam) {
    auto& network = Singleton::Of<AppLovinController>();
    if (network.IsShowing()) return;
    FirebaseAdsTracker::LogAdsClick();
    std::string placementId(placement == AdPlacementType::default_ ? "default" : engine::EnumName(placement));
    placementId += placementParam;
    if (CanActiveRemoveAd()) return Reward(placementId, callback);
    if (!network.IsHaveVideoRewarded()) {
        UIService::ShowToastNotification(LocalizeService::GetLocalizedString("ad_not_available"));
        return callback(false);
    }
    network.ShowRewardedAd(placementId, [this, callback, placementId](ShowAdResult result) {
        if (result == ShowAdResult::Finished) Reward(placementId, callback);
        else callback(false);
    });
}

void AdsService::Reward(const std::string& placementId, const Callback& callback) {
    IncreaseNumberWatchAds();
    Pub(this, MessageId::watch_ads_succeed, placementId);
    callback(true);
}

void AdsService::IncreaseNumberWatchAds() {
    ++GetRecord().AdCount;
    SavePlayerCollection();
}

AdLimit AdsService::MovableAdLimit() {
    const Ads::AdsMovableCsv& config = GetAdsMovableCsv();
    return {CanActiveRemoveAd() ? config.maxRemoveAdsWatchAds : config.maxNumberWatchAd, GetRecord().MovableAdCount};
}

void AdsService::WatchMovableAd(const Callback& callback, AdPlacementType placement, std::string_view placementParam) {
    ShowAd(
        [this, callback](bool isWatched) {
            if (isWatched) MovableAdLimit().CountAd();
            callback(isWatched);
        },
        placement, placementParam);
}

void AdsService::WatchFirstAdBonus(const Callback& callback, AdPlacementType placement, std::string_view placementParam) {
    ShowAd(
        [this, callback](bool isWatched) {
            if (isWatched) ++GetRecord().FirstAdBonusCount;
            callback(isWatched);
        },
        placement, placementParam);
}

bool AdsService::IsClaimFirstAdBonus() { return Asked().isHeroOwned(GetFirstAdBonusCsv().heroId); }
bool AdsService::CanClaimFirstAdBonus() {
    return !IsClaimFirstAdBonus() && FirstAdBonusCount() >= GetFirstAdBonusCsv().numberWatchAdRequire;
}

// ---------------------------------------------------------------- the time without ads

int64_t AdsService::GetRemoveAdRemainTime() {
    const int64_t left = GetRecord().GetRemainTime();
    if (std::exchange(_isWithoutAds, left != 0) != (left != 0)) {
        SetTimeScale();
        Pub(this, left != 0 ? MessageId::remove_ads_add_more : MessageId::remove_ads_end);
    }
    return left;
}

void AdsService::OnAddNewRemoveAd(int dayAdd, const Payment& payment) {
    GetRecord().AddRemoveAdActive(dayAdd, payment);
    _isWithoutAds = true;
    SwitchX2SpeedWithoutAds(true);
    if (dayAdd != 0) Pub(this, MessageId::remove_ads_add_more);  // below 0: ads are removed for ever
}

// ---------------------------------------------------------------- double speed

void AdsService::SetTimeScale() {
    const bool isDouble = CanActiveRemoveAd() ? GetRecord().X2SpeedRemoveAd : GetRecord().X2SpeedDuration > 0;
    if (isDouble) GameSpeed::Set(SpeedSource::Boost, _adsConfigData->adsX2SpeedConfig.timeScale);
    else GameSpeed::Clear(SpeedSource::Boost);
}

void AdsService::SwitchX2SpeedWithoutAds(bool on) {
    GetRecord().X2SpeedRemoveAd = on;
    SavePlayerCollection();
    SetTimeScale();
}

void AdsService::OnWatchAdsX2SpeedSuccess() {
    GetRecord().X2SpeedDuration = _adsConfigData->adsX2SpeedConfig.duration;
    SavePlayerCollection();
    SetTimeScale();
    Pub(this, MessageId::ads_x2_speed_change);
}

void AdsService::UpdateRealTime(float) {
    if (!GetRecord().IsWithoutAdsForever() && GetRecord().TimeWithoutAds().CheckClock()) SavePlayerCollection();
    GetRemoveAdRemainTime();  // tells the game as soon as the time without ads is over
    if (GetRecord().X2SpeedDuration <= 0) return;
    if ((GetRecord().X2SpeedDuration -= SingleBehaviour::Of<TimeUpdateService>().SecondsSinceLastTick()) > 0) return SaveWithNextChange();
    GetRecord().X2SpeedDuration = 0;
    SetTimeScale();
    SavePlayerCollection();
    Pub(this, MessageId::ads_x2_speed_change);
}
