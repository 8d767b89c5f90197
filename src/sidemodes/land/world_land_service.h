#pragma once
#include "foundation/result_code.h"
#include "foundation/time_update_service.h"
#include "playerdata/player_service.h"
#include "sidemodes/land/world_land_config_data.h"

struct PlayerLand {
    int32_t LandId = 0;
    int32_t Level = 0;
    int32_t HeroBinding = WorldLandConstant::HERO_BINDING_NONE;  // the id of the hero who works there
    BigNumber IdleSoul;                                          // gathered and not claimed yet

    bool HasHero() const { return HeroBinding != WorldLandConstant::HERO_BINDING_NONE; }
    DESCRIBE(PlayerLand, (LandId, Key("land_id")), (Level, Key("level")), (HeroBinding, Key("hero_binding")), (IdleSoul, Key("idle_soul")))
};

struct PlayerWorldLandCollection : BasePlayerComponent {
    DateTime NewDayTimeRefresh;  // the day to which WatchedAdNumber belongs
    int32_t WorldLevel = 0;
    int64_t WorldExp = 0;  // towards the next level
    bool PackBuffBought = false;
    DateTime LastTimeUpdateIdleSoul = TimeService::CurrentTime();  // when the soul that the lands gather was last added up
    engine::Dictionary<int32_t, PlayerLand> Lands;
    int32_t WatchedAdNumber = 0;  // ads watched today to make all lands gather more soul
    DateTime AdBuffEndTime = TimeConstant::TimeBase;
    DateTime AdBuffFoundAhead;      // when AdBuffEndTime was found to be further ahead than ads can reach
    PlayerQuestBase WorldQuest{1};  // the present quest of the lands; the first one has the id 1

    void OnUnlockNewLand(int landId);  // adds the land to Lands, unless it is there already
    DESCRIBE(PlayerWorldLandCollection, (NewDayTimeRefresh, Key("new_day_time_refresh")), (WorldLevel, Key("world_level")),
        (WorldExp, Key("world_exp")), (PackBuffBought, Key("pack_buff_bought")),
        (LastTimeUpdateIdleSoul, Key("last_time_update_idle_soul")), (Lands, Key("lands")), (WatchedAdNumber, Key("watched_ad_number")),
        (AdBuffEndTime, Key("ad_buff_end_time")), (AdBuffFoundAhead, Key("ad_buff_found_ahead")), (WorldQuest, Key("world_quest")))
};

// The soul (a currency) that the player has claimed from the lands, and the experience that it brings the world.
struct WorldLandRewardMessage {
    ResourceItem reward;
    int64_t expReceive = 0;
};

// The lands of the painted map. A hero who is sent to one gathers soul there, round after round, also while the game is closed, until
// two hours' worth lie there. Claimed soul is money and experience for the world, whose levels open further lands.
class WorldLandService final : public PlayerServiceOf<PlayerWorldLandCollection>, public IUpdateRealTime {
public:
    WorldLandService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;
    const WorldLand::WorldLandConfigData& Config() const { return *_worldLandData; }

    // ---- lands
    const PlayerLand* GetPlayerLand(int landId) { return GetRecord().Lands.Find(landId); }  // null until the player has got the land
    bool IsHaveLand(int landId) { return GetPlayerLand(landId); }
    int GetNewestLand();  // the id of the last land that the player has opened
    bool IsHeroEquippedInAnyLand(int heroId);
    BigNumber GetLandEnhanceCost(int landId);
    ResultCode OnUnlockLand(int landId);                     // gives the player the land
    ResultCode OnEnhanceLand(int landId);                    // raises the land by a level, for souls
    ResultCode OnBindingHeroToLand(int heroId, int landId);  // puts the hero on this land, and takes him off the land where he was

    // ---- soul
    // The soul that the land gathers in IDLE_REWARD_TIME_LOOP seconds with this hero. haveBonusAds: whether the boost for ads counts.
    BigNumber CalculateIdleSoulOfLandPerRound(int landId, int landLevel, int heroId, bool haveBonusAds);
    // The soul that the land gathers in one round of IDLE_REWARD_TIME_LOOP seconds now: more while the bonus for an ad runs.
    BigNumber GetCurrentIdleSoulAddOfLand(int landId, int landLevel, int heroId) {
        return CalculateIdleSoulOfLandPerRound(landId, landLevel, heroId, IsAdBuffRunning());
    }
    // The most soul that a land can hold. idleSoulAdd: what the land gathers every IDLE_REWARD_TIME_LOOP seconds.
    BigNumber GetMaxStorage(const BigNumber& idleSoulAdd);
    bool IsFull(const PlayerLand& land);  // whether the land holds as much soul as it can
    bool IsHaveAnyLandReachMaxIdleSoul();
    BigNumber GetAllIdleSoul();  // the soul that can be claimed in all lands together
    ResultCode OnClaimIdleRewardOneLand(int landId);
    ResultCode OnClaimIdleRewardAll();

    // ---- the world
    int GetWorldLevel() { return GetRecord().WorldLevel; }
    bool IsWorldInMaxLevel() { return GetWorldLevel() > 0 && !_worldLandData->GetWorldLevelData(GetWorldLevel() + 1); }
    std::pair<int64_t, int64_t> GetWorldExpByWorldMaxExp();            // gathered so far, and needed for the next level
    std::vector<ResourceItem> OnReceiveWorldExp(int64_t worldExpAdd);  // returns the rewards of the world levels that were reached
    const PlayerQuestBase& GetWorldQuest();  // the present quest about lands; its BaseQuest is null after the last quest
    ResultCode ClaimWorldQuest();

    // ---- boosts for all lands
    bool IsAdBuffRunning() { return GetEndTimeAdBuff() > TimeService::CurrentTime(); }
    DateTime GetEndTimeAdBuff();
    int GetWatchedAdNumber() { return GetRecord().WatchedAdNumber; }  // ads watched today for the boost
    bool CanWatchAd();                                                // false while the boost has more time left than two ads bring
    ResultCode OnWatchAdGetBuff();
    bool IsBuffPackBought() { return GetRecord().PackBuffBought; }
    void OnPurchasePackBuff();

    void CheatUnlockAllLand();  // for developers: opens all lands and raises them to the highest level
    void CheatWorldExp(int64_t expAdd);

private:
    void FillNewRecord(PlayerWorldLandCollection& record) override { record.OnUnlockNewLand(WorldLandConstant::LAND_ID_UNLOCK_DEFAULT); }
    void MendRecord(PlayerWorldLandCollection& record) override;
    void OnNewDay() override { GetRecord().WatchedAdNumber = 0; }
    void CalculateAddIdleSoulReward();  // adds the soul that the lands have gathered since the last call
    // Adds the soul that the land gathers in so many rounds of IDLE_REWARD_TIME_LOOP seconds, with and without an ad's boost. Returns
    // whether the land has gained any.
    bool GatherSoul(PlayerLand& land, double buffedRounds, double plainRounds);
    // Pays the soul to the player, with the world's experience that it brings, and shows both. sourceId: the land, for analytics; "-1": all lands.
    void GiveSoul(const BigNumber& soul, const std::string& sourceId);
    void Save();

    const WorldLand::WorldLandConfigData* _worldLandData = nullptr;
    float _idleTimer = 0;  // seconds since the lands last gathered soul
};
