#pragma once
#include <functional>
#include <string_view>

#include "foundation/time_update_service.h"
#include "outside/rewarded_ads.h"
#include "playerdata/bought_time.h"
#include "playerdata/player_service.h"
#include "uikit/ad_limit.h"
#include "uikit/ads_config_data.h"

// The places in the game where the player is offered an ad for a reward. The member's name is sent to the ad network.
ENUM(AdPlacementType, default_, moving_ad, idle_reward, booster, angry_giant_event_enter_battle, gacha_item, gacha_skill, gacha_pet,
    daily_quest, research_reduce_time, roulette, shop_daily_free, ring_dungeon_refresh_card, dungeon_get_key, x2_speed, exp_shard,
    tower_torch, mail_ad, mine, land, mine_retry_level, zodiac_ad_ticket, angry_giant_refresh_shop, first_ad_bonus)

struct AdConstant {
    static constexpr int INFINITY_DURATION = -1;  // the duration of a purchase that removes ads for ever
};

struct PlayerAdsCollection : BasePlayerComponent {
    DateTime RemoveAdActiveTime;               // when the time without ads began
    int64_t RemoveAdDuration = 0;              // seconds without ads; -1: for ever
    bool RemoveAdActiveStatus = false;         // whether the player has ever got a time without ads
    ClockDoubt RemoveAdDoubt;                  // set while the device's clock may have been wrong when time without ads was bought
    std::vector<TimePurchase> RemoveAdBought;  // all purchases of time without ads
    int32_t AdCount = 0;                       // ads watched, ever
    float X2SpeedDuration = 0;                 // seconds that are left of double speed
    bool X2SpeedRemoveAd = true;               // whether double speed is on while the player has ads removed
    int32_t FirstAdBonusCount = 0;             // ads watched so far to get the bonus hero
    int32_t MovableAdCount = 0;                // ads watched today from the bubble that drifts across the screen
    DateTime RefreshNewDayTime;                // the day to which the counts of today belong

    bool IsWithoutAdsForever() const { return RemoveAdDuration == AdConstant::INFINITY_DURATION; }
    BoughtTime TimeWithoutAds() { return {RemoveAdActiveTime, RemoveAdDuration, RemoveAdDoubt, RemoveAdBought}; }
    // Seconds without ads that are left, or INFINITY_DURATION.
    int64_t GetRemainTime() { return IsWithoutAdsForever() ? AdConstant::INFINITY_DURATION : TimeWithoutAds().Left(); }
    void AddRemoveAdActive(int dayAdd, const Payment& payment = {});  // adds days without ads; INFINITY_DURATION: for ever
    DESCRIBE(PlayerAdsCollection, (RemoveAdActiveTime, Key("remove_ad_active_time")), (RemoveAdDuration, Key("remove_ad_duration")),
        (RemoveAdActiveStatus, Key("remove_ad_active_status")), (RemoveAdDoubt, Key("remove_ad_doubt")),
        (RemoveAdBought, Key("remove_ad_bought")), (AdCount, Key("ad_count")), (X2SpeedDuration, Key("x2_speed_ads_duration")),
        (X2SpeedRemoveAd, DeviceOnly), (FirstAdBonusCount, Key("first_ad_bonus_count")), (MovableAdCount, Key("number_watch_movable_ad")),
        (RefreshNewDayTime, Key("refresh_new_day_time")))
};

// The one way by which every feature shows an ad:
//
//   PlayerService::Of<AdsService>().ShowAd([](bool isWatched) { if (isWatched) … grant it … }, AdPlacementType::roulette, "");
//
// True: the ad was watched, counted and reported; grant the reward now. False: there was none, and the player has been told so. An ad that
// is closed too early never answers. The answer may come inside the call, or after the view that asked has gone: so services grant, views
// only show, and no view blocks a button until it is answered. Calls while an ad is being shown are ignored.
//
// It also keeps the time without ads that can be bought, and double speed.
class AdsService final : public PlayerServiceOf<PlayerAdsCollection>, public IUpdateRealTime {
public:
    using Callback = std::function<void(bool isWatched)>;
    static void InitializeMaxSdk(outside::RewardedAds::Settings settings, std::function<void()> onInitialized);

    AdsService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;

    void ShowAd(const Callback& callback, AdPlacementType placement, std::string_view placementParam);
    // Shows an ad as ShowAd does, and counts it in MovableAdLimit if it was watched.
    void WatchMovableAd(const Callback& callback, AdPlacementType placement, std::string_view placementParam);
    // Shows an ad as ShowAd does, and counts it in FirstAdBonusCount if it was watched.
    void WatchFirstAdBonus(const Callback& callback, AdPlacementType placement, std::string_view placementParam);
    int GetAdCount() { return GetRecord().AdCount; }  // ads watched, ever
    int NumberWatchAds() { return GetAdCount(); }     // ads watched, ever
    void IncreaseNumberWatchAds();                    // adds one to GetAdCount

    // ---- the time without ads
    bool CanActiveRemoveAd() { return GetRemoveAdRemainTime() != 0; }  // whether the player has ads removed now
    int64_t GetRemoveAdRemainTime();                                   // seconds; -1: for ever
    void OnAddNewRemoveAd(int dayAdd, const Payment& payment = {});    // -1: for ever

    // ---- double speed
    bool IsX2SpeedOnWithoutAds() { return GetRecord().X2SpeedRemoveAd; }
    // Turns double speed on or off for a player who has removed ads, and so need not watch one for it.
    void SwitchX2SpeedWithoutAds(bool on);
    void OnWatchAdsX2SpeedSuccess();
    float GetX2SpeedTimeRemain() { return GetRecord().X2SpeedDuration; }  // seconds

    // ---- what else ads lead to
    AdLimit MovableAdLimit();  // how many ads a day the drifting bubble offers; the number differs for players who have removed ads
    int MovableAdCount() { return GetRecord().MovableAdCount; }  // how many of them the player has watched today
    // The settings of the bubble that drifts across the screen and offers an ad.
    const Ads::AdsMovableCsv& GetAdsMovableCsv() const { return _adsConfigData->adsMovableCsv; }
    int FirstAdBonusCount() { return GetRecord().FirstAdBonusCount; }  // ads watched so far to get the bonus hero
    // The hero that a player gets for watching ads, and how many ads it takes.
    const Ads::FirstAdBonusCsv& GetFirstAdBonusCsv() const { return _adsConfigData->firstAdBonusCsv; }
    bool CanClaimFirstAdBonus();  // whether enough ads were watched, and the player does not own the bonus hero yet
    bool IsClaimFirstAdBonus();   // true as soon as the player owns the bonus hero

protected:
    void MendRecord(PlayerAdsCollection& record) override;

private:
    void Reward(const std::string& placementId, const Callback& callback);
    void SetTimeScale();
    void OnNewDay() override { MovableAdLimit().BeginDay(); }

    bool _isWithoutAds = false;  // whether the last published message said that ads are removed
    const Ads::AdsConfigData* _adsConfigData = nullptr;
};
