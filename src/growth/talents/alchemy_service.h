#pragma once
#include "foundation/time_update_service.h"
#include "growth/talents/talent_tree.h"
#include "uikit/ad_limit.h"

// A node of the research tree, and how far the player has researched it.
struct PlayerResearch {
    int32_t Id = 0, Level = 0;
    bool IsUpdate = true;                              // whether the next level is being researched; true if a save lacks it
    DateTime UpdateTime = TimeService::CurrentTime();  // when the current research will be done, or when the last one was
    DESCRIBE(PlayerResearch, (Id, Key("research_id")), (Level, Key("research_level")), (IsUpdate, Key("research_is_update")),
        (UpdateTime, Key("research_update_time")))
};

struct PlayerResearchCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, PlayerResearch> ResearchOwned;
    int32_t NumberWatchAd = 0;   // ads watched today
    DateTime TimeRefreshAd;      // the day to which NumberWatchAd belongs
    int32_t LastUpdatedId = -1;  // the node whose new level the player has not been told of; -1: none
    DESCRIBE(PlayerResearchCollection, (ResearchOwned, Key("research_owned")), (NumberWatchAd, Key("research_number_watch_ad")),
        (TimeRefreshAd, Key("research_time_refresh_ad")), (LastUpdatedId, Key("research_last_updated_id")))
};

// The research tree, shown as the lamp-maker's bench. A level takes ore and time; one is researched at a time, also while the game is
// closed. The time server decides when it is done, not the device's clock: while the server is being asked, nothing begins or ends.
class AlchemyService final : public PlayerServiceOf<PlayerResearchCollection>, public TalentTree, public IUpdateRealTime {
public:
    AlchemyService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;

    const std::vector<TalentNode>& Nodes() const override { return _config->research; }
    int GetLevel(int id) override;
    BigNumber GetBalance() override;
    int GetLearningId() override;
    int GetLevelUpSeconds(int id) override;
    ResultCode Learn(int id) override;  // starts the research of the next level
    int GetTotalLevel();
    const EffectList& GetAllEffects() const { return _effects; }

    Duration GetUpdateTimeRemain();     // until the level that is being researched is done
    bool CheckResearchUpdateSuccess();  // finishes the current research if its time is over; returns whether it was

    int GetCostReduceTime();       // the price in gems for finishing now; 0 while nothing is researched
    bool CanReduceTimeByGem();     // whether the player has the gems for finishing the research now
    ResultCode ReduceTimeByGem();  // finishes the current research at once for the gems of GetCostReduceTime()
    AdLimit Ads() { return {_config->timeWatchAdsPerDay, GetRecord().NumberWatchAd}; }
    bool CanWatchAd() { return IsBusy() && !Ads().IsUsedUp(); }
    // Shows an ad that shortens the current research. The callback is told whether the player watched it.
    void ReduceTimeByAd(std::function<void(bool)> callback);
    void RefreshAds();  // begins a new day: no ad counts as watched

    int TakeUnannouncedResearchId();  // the node whose new level the player has not been told of, returned only once; -1: none
    bool CanShowNotification();

protected:
    void MendRecord(PlayerResearchCollection& record) override { MendLevels(record.ResearchOwned); }

private:
    void OnNewDay() override { Ads().BeginDay(); }
    PlayerResearch* CurrentResearch();
    void Finish(PlayerResearch& research);
    void PushNotification();  // updates the red dot of the research
    const ResearchConfigData* _config = nullptr;
    EffectList _effects;
    float _deltaTime = 0;  // seconds since the last check whether the research is done
};
