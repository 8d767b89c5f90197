#pragma once
#include <functional>

#include "economy/effect_service.h"
#include "foundation/result_code.h"
#include "foundation/time_update_service.h"
#include "growth/boosters/booster_config_data.h"
#include "uikit/notification_service.h"

struct BoosterConstant {
    static constexpr int DEFAULT_LEVEL = 1, MAX_LEVEL = 30;
    static constexpr int NUMBER_REQUIRE_PER_LEVEL = 2;  // uses of a booster that raise its level by one
};

struct PlayerBooster {
    int32_t Id = 0, Level = BoosterConstant::DEFAULT_LEVEL;
    int32_t NumberUseBuff = 0;  // uses of the booster since its last new level
    float RemainTimeUse = 0;    // seconds of play until the booster ends
    bool IsRunning() const { return RemainTimeUse > 0; }
    DESCRIBE(PlayerBooster, (Id, Key("id")), (Level, Key("level")), (NumberUseBuff, Key("number_use_buff")),
        (RemainTimeUse, Key("remain_time_use")))
};

struct PlayerBoosterCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, PlayerBooster> BoosterMap;
    bool UnlockAutoBooster = false;        // whether the player has bought the automatic boosters
    int32_t BoosterMainMenuClickTime = 0;  // how often the player has opened the boosters from the main menu
    std::vector<int32_t> BoosterGetFree;   // boosters whose free use is spent

    PlayerBooster GetPlayerBooster(int id) const;   // a new booster if the player has never used this one
    void OnReceiveBuff(int buffId, float timeUse);  // starts a booster for so many seconds, and counts the use towards its level
    // Shortens all running boosters by `timeSub` seconds, and sets `haveBuffOutOfTime` to whether one has ended. Returns whether any was running.
    bool SubTimeUseBuff(float timeSub, bool& haveBuffOutOfTime);
    DESCRIBE(PlayerBoosterCollection, (BoosterMap, Key("booster_map")), (UnlockAutoBooster, Key("unlock_auto_booster")),
        (BoosterMainMenuClickTime, Key("booster_main_menu_click_time")), (BoosterGetFree, Key("booster_get_free")))
};

// The boosters, shown as bouquets from the audience. Each raises gold, attack or the speed of skills for some time of play. The first use
// of each booster is free, the others cost an ad; every second use raises its level. A player who has bought the automatic boosters always
// has all three.
class BoosterService final : public PlayerServiceOf<PlayerBoosterCollection>, public IUpdateRealTime {
public:
    BoosterService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;
    const Booster::BoosterConfigData& BoosterConfig() const { return *_boosterConfigData; }

    PlayerBooster GetPlayerBooster(int id) { return GetRecord().GetPlayerBooster(id); }
    const EffectList& GetBoosterEffectSummary() const { return _boosterAffectingSummary; }
    bool CanGetFree(int boosterId);
    bool HasUsedAny() { return !GetRecord().BoosterMap.empty(); }
    bool IsBoosterInMaxLevel(int id) { return GetPlayerBooster(id).Level >= _boosterConfigData->maxLevel; }
    ResultCode OnReceiveBooster(int id);       // starts the booster; refused while it runs already
    ResultCode GetBoosterFree(int boosterId);  // starts the booster by its one free use
    // Shows an ad, and starts the booster if the player has watched it.
    void HandleOnWatchAds(int boosterId, std::function<void(bool)> callback);

    void OnUnlockAutoBooster();                                                            // gives the player the auto booster for good
    int64_t GetAutoBoosterRemainTime() { return GetRecord().UnlockAutoBooster ? -1 : 0; }  // -1: without an end
    void OnClickBoosterMainMenu();  // counts a tap on the main menu's button for boosters
    int GetBoosterMainMenuClickTime() { return GetRecord().BoosterMainMenuClickTime; }  // how often the main menu's button was tapped
    // Looks at the first booster that is not running: `dot` if the player can start it free, else `ad`. If all are running: `none`.
    ShowNotificationType GetShowNotificationType();
    void ShortenRunningBoosters(float seconds);  // shortens all running boosters by this time of play

protected:
    void MendRecord(PlayerBoosterCollection& record) override;

private:
    // Starts all boosters that are not running, if the player has bought the automatic booster. False when none was started.
    bool RenewAutoBoosters();
    void ReloadBoosterBuffSummary();  // lists the effects of the running boosters anew
    void SaveAndPublish();            // to be called when a booster has started, ended or changed
    const Booster::BoosterConfigData* _boosterConfigData = nullptr;
    EffectList _boosterAffectingSummary;  // the effects of all boosters that run now
};

// The VIP level. It rises with the number of ads that the player has ever watched, and makes the hero stronger. It has no record of its
// own, as it follows from that number.
class BoosterVipService final : public PlayerServiceBase {
public:
    void Initialize() override;
    int Level() const { return _level; }
    int GetNumberWatchAds() const;  // how many ads the player has ever watched
    int GetNumberAdsRequired(int level) const { return _configData->GetNumberAdsRequired(level); }
    const EffectList& GetEffects() const { return _effects; }
    Stats GetEffectsByStats() const;  // the bonus for each stat

    void CreateOrLoadPlayerCollection() override {}
    void SavePlayerCollection() override {}
    void UpdatePlayerCollection() override { InitializeLevel(); }

private:
    void InitializeLevel();         // works out the VIP level from the number of watched ads
    bool TryLevelUp();              // raises the VIP level by one if enough ads have been watched; returns whether it did
    void InitializeEffect();        // fills _effects with the bonuses of the present VIP level
    void HandleOnWatchAdSucceed();  // raises the VIP level if this ad was the last one needed, and publishes the change
    const Booster::BoosterVipConfigData* _configData = nullptr;
    EffectList _effects;
    int _level = 0;
};
