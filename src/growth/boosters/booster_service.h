#pragma once
#include <functional>

#include "economy/effect_service.h"
#include "foundation/result_code.h"
#include "foundation/time_update_service.h"
#include "growth/boosters/booster_config_data.h"
#include "uikit/notification_service.h"

struct BoosterConstant {
    static constexpr int DEFAULT_LEVEL = 1, MAX_LEVEL = 30;
    static constexpr int NUMBER_REQUIRE_PER_LEVEL = 2;  // times that a booster is used for a level
};

struct PlayerBooster {
    int32_t Id = 0, Level = BoosterConstant::DEFAULT_LEVEL;
    int32_t NumberUseBuff = 0;  // times used towards the next level
    float RemainTimeUse = 0;    // seconds of play
    bool IsRunning() const { return RemainTimeUse > 0; }
    DESCRIBE(PlayerBooster, (Id, Key("id")), (Level, Key("level")), (NumberUseBuff, Key("number_use_buff")),
        (RemainTimeUse, Key("remain_time_use")))
};

struct PlayerBoosterCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, PlayerBooster> BoosterMap;
    bool UnlockAutoBooster = false;
    int32_t BoosterMainMenuClickTime = 0;
    std::vector<int32_t> BoosterGetFree;  // boosters whose free use is spent

    PlayerBooster GetPlayerBooster(int id) const;  // a new one if he has never had it
    void OnReceiveBuff(int buffId, float timeUse);
    bool SubTimeUseBuff(float timeSub, bool& haveBuffOutOfTime);  // whether any was running
    DESCRIBE(PlayerBoosterCollection, (BoosterMap, Key("booster_map")), (UnlockAutoBooster, Key("unlock_auto_booster")),
        (BoosterMainMenuClickTime, Key("booster_main_menu_click_time")), (BoosterGetFree, Key("booster_get_free")))
};

// Flowers from the audience: gold, attack or quicker skills for a while of play. The first bouquet of each kind is free, the others
// come for an ad; every second one makes its kind stronger. Whoever has bought the automatic ones always has all three.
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
    bool HasCaughtAny() { return !GetRecord().BoosterMap.empty(); }
    bool IsBoosterInMaxLevel(int id) { return GetPlayerBooster(id).Level >= _boosterConfigData->maxLevel; }
    ResultCode OnReceiveBooster(int id);
    ResultCode GetBoosterFree(int boosterId);
    void HandleOnWatchAds(int boosterId, std::function<void(bool)> callback);

    void OnUnlockAutoBooster();
    int64_t GetAutoBoosterRemainTime() { return GetRecord().UnlockAutoBooster ? -1 : 0; }  // -1: for ever
    void OnClickBoosterMainMenu();
    int GetBoosterMainMenuClickTime() { return GetRecord().BoosterMainMenuClickTime; }
    ShowNotificationType GetShowNotificationType();
    void Wilt(float seconds);  // takes this time of play from the boosters at work

protected:
    void MendRecord(PlayerBoosterCollection& record) override;

private:
    bool TakeAutomatically();
    void ReloadBoosterBuffSummary();
    void TellOfChange();
    const Booster::BoosterConfigData* _boosterConfigData = nullptr;
    EffectList _boosterAffectingSummary;
};

// The ads a player has ever watched make the hero stronger, level by level. It has no record of its own: the number of ads says it all.
class BoosterVipService final : public PlayerServiceBase {
public:
    void Initialize() override;
    int Level() const { return _level; }
    int GetNumberWatchAds() const;
    int GetNumberAdsRequired(int level) const { return _configData->GetNumberAdsRequired(level); }
    const EffectList& GetEffects() const { return _effects; }
    Stats GetEffectsByStats() const;

    void CreateOrLoadPlayerCollection() override {}
    void SavePlayerCollection() override {}
    void UpdatePlayerCollection() override { InitializeLevel(); }

private:
    void InitializeLevel();
    bool Rise();  // by one level, if the ads are enough
    void InitializeEffect();
    void HandleOnWatchAdSucceed();
    const Booster::BoosterVipConfigData* _configData = nullptr;
    EffectList _effects;
    int _level = 0;
};
