#pragma once
#include <set>

#include "dungeons/dungeon_config_data.h"
#include "dungeons/dungeon_modes.h"
#include "dungeons/dungeon_ring_run.h"
#include "economy/hero_config_data.h"
#include "foundation/result_code.h"
#include "uikit/ad_limit.h"
#include "uikit/notification_observer.h"
#include "playerdata/player_service.h"

// One dungeon as the player knows it. There is no record before he has won it, or watched an ad for its key.
struct PlayerDungeon {
    GameplayMode DungeonMode = GameplayMode::campaign;
    int32_t Level = 0;          // the highest that is open; in the trait dungeon the highest that was reached
    int32_t WatchAdNumber = 0;  // ads watched today for a key
    DESCRIBE(PlayerDungeon, (DungeonMode, Key("dungeon_mode")), (Level, Key("level")), (WatchAdNumber, Key("watch_ad_number")))
};

struct PlayerDungeonCollection : BasePlayerComponent {
    DateTime TimeRefresh;  // the midnight before the keys were last filled up
    engine::Dictionary<GameplayMode, PlayerDungeon> DungeonModes;
    std::vector<int32_t> HeroSelectedIds;             // the heroes who watch the climb
    SavedIfAny<PlayerDungeonRing> DungeonRingDetail;  // the climb that is not over
    bool IsPigSteep = false;  // false: from an older game, in which the piggy bank's levels past the sixtieth grew half as fast

    int GetDungeonLevel(GameplayMode mode) const;
    bool IsPlayedTraitDungeon() const { return DungeonModes.Contains(GameplayMode::trait_dungeon); }
    bool OnDungeonWin(GameplayMode mode, int level);  // whether that has opened the next level
    bool OnDungeonTraitWin(int levelReach);
    DESCRIBE(PlayerDungeonCollection, (TimeRefresh, Key("time_refresh")), (DungeonModes, Key("dungeon_mode")),
        (HeroSelectedIds, Key("dungeon_ring_hero_selected")), (DungeonRingDetail, Key("dungeon_ring_detail")),
        (IsPigSteep, Key("is_pig_steep")))
    PlayerDungeon& Open(GameplayMode mode);
};

// The dungeons: keys that come back every day, levels that open one by one, and what they pay. A key is taken when a fight is won, so that
// losing costs nothing; only the Ring Maker's Tower takes it at the entrance.
class DungeonService final : public PlayerServiceOf<PlayerDungeonCollection> {
public:
    DungeonService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    static const Gameplay::Dungeon::DungeonConfigData& Config(GameplayMode mode);  // an empty one for what has no levels

    // ---- keys
    static MoneyType GetDungeonKey(GameplayMode mode) { return DungeonFactsOf(mode).key; }
    static int GetDungeonRegenMaxKey(GameplayMode mode) { return DungeonFactsOf(mode).keysADay; }
    static int GetDungeonRegenWatchAdMaxNumber(GameplayMode mode) { return DungeonFactsOf(mode).adsADay; }
    static EarnSource GetEarnSource(GameplayMode mode) { return DungeonFactsOf(mode).earnSource; }
    AdLimit AdsOf(GameplayMode mode);
    int GetDungeonWatchAdNumber(GameplayMode mode) { return AdsOf(mode).Watched(); }
    int GetNumberWatchAdRemain(GameplayMode mode) { return AdsOf(mode).Left(); }
    int CountKeys(GameplayMode mode);
    void OnDungeonWatchAdSuccess(GameplayMode mode);
    Duration GetRemainTimeToRefreshTime();

    // ---- levels
    int GetCurrentDungeonLevel(GameplayMode mode) { return GetRecord().GetDungeonLevel(mode); }
    int GetSelectedDungeonLevel(GameplayMode mode);
    void SetSelectedDungeonLevel(GameplayMode mode, int levelSelect);  // at most the highest that is open
    void CheatSelectedDungeonLevel(GameplayMode mode, int levelSelect) { _selectedLevels[mode] = levelSelect; }
    bool IsPlayedTraitDungeon() { return GetRecord().IsPlayedTraitDungeon(); }
    std::vector<ResourceItem> GetDungeonClearReward(GameplayMode mode, int levelSelect) const;
    std::vector<ResourceItem> GetEventLetterRewards() const;
    float GetDungeonTime(GameplayMode mode) const;

    // ---- fights
    bool CanEnterDungeon(GameplayMode mode) { return !_isSweeping && CountKeys(mode) > 0; }
    ResultCode EnterDungeon(GameplayMode mode);                                       // closes all modals and opens the stage
    void OnDungeonWin(GameplayMode mode);                                             // pays, and shows it
    void OnDungeonLose(GameplayMode mode);                                            // advises the player to try the level below
    bool IsLowerLevelAdvised(GameplayMode mode) { return _advised.erase(mode) > 0; }  // once after each defeat
    void OnDungeonTraitFinish(int levelReach, std::vector<ResourceItem>& rewards);    // pays; the fight shows it
    // So many wins at once, for keys or in place of today's ads. Gives what they brought, less when the keys run out.
    engine::Task<std::vector<ResourceItem>> OnDungeonSweep(GameplayMode mode, int quantity);

    // ---- up the Ring Maker's Tower: choose a door, fight, fifteen times. A call out of turn answers FAILED and changes nothing.
    static const Gameplay::Dungeon::DungeonRingConfigData& RingConfig();
    static int GetRingDungeonHeroPoint(HeroRarityType heroRarity);
    static int RingLevelsOfMembers();                            // extra levels for members, 0 for others
    ResultCode OnEnterRingDungeon(int heroPoint, bool isSweep);  // goes on with a run that is not over
    ResultCode OnRingDungeonRefreshCard();
    ResultCode OnSelectRingDungeonCard(const RingDungeonCardData& card);
    RingDungeonEndBattleLogicCode OnWinRingDungeonFloor();
    RingDungeonEndBattleLogicCode OnDungeonRingFinish(bool isWin);
    RingDungeonEndBattleLogicCode OnGetOutOfRingDungeon() { return OnDungeonRingFinish(false); }
    bool IsInRingDungeonNotFinish() { return RingRun() != nullptr; }
    bool IsDungeonRingIsFighting() { return RingRun() && RingRun()->IsFighting && RingRun()->SelectingRingDungeonCard; }
    bool IsSweepRingDungeon() { return RingRun() && RingRun()->IsSweep; }
    bool IsRingDungeonCanWatchAdRefreshCard();
    int GetRingDungeonCurrentFloor() { return RingRun() ? RingRun()->CurrentFloor : 1; }
    int GetDungeonRingCurrentSelectedLevel() {
        return RingRun() ? RingRun()->CurrentLevel : GetSelectedDungeonLevel(GameplayMode::ring_dungeon);
    }
    int GetRingLevelBonus(const PlayerRing& ring) {
        return ring.Level - (RingRun() ? RingRun()->EnteredLevel : GetSelectedDungeonLevel(GameplayMode::ring_dungeon));
    }
    const PlayerRing* GetRingCreating() { return RingRun() ? &RingRun()->RingCreating : nullptr; }
    const RingDungeonCardData* GetRingDungeonCardSelecting() {
        return IsDungeonRingIsFighting() ? &*RingRun()->SelectingRingDungeonCard : nullptr;
    }
    std::vector<RingDungeonCardData> GetRingDungeonCardOptions() {
        return RingRun() ? RingRun()->RingDungeonCards : std::vector<RingDungeonCardData>();
    }
    std::vector<EffectDataSave> GetDungeonRingTempBuff() { return RingRun() ? RingRun()->RingTempBuff : std::vector<EffectDataSave>(); }
    const std::vector<int32_t>& GetDungeonRingHeroSelectedIds() { return GetRecord().HeroSelectedIds; }
    void OnDungeonRingSelectHeroes(const std::vector<int32_t>& heroSelectedIds);

    // ---- the red dot
    ShowNotificationType GetDungeonNotification();
    ShowNotificationType GetDungeonNotificationType(const DungeonFacts& dungeon);
    void CheckPushNoti(MoneyType moneyType);

private:
    PlayerDungeonRing* RingRun() { return GetRecord().DungeonRingDetail ? &*GetRecord().DungeonRingDetail : nullptr; }
    void OnNewDay() override;
    void MendRecord(PlayerDungeonCollection& record) override;
    void FillNewRecord(PlayerDungeonCollection& record) override;
    void CountAd(GameplayMode mode);
    static void FillUpKeys();
    void TakeKey(GameplayMode mode);
    std::vector<ResourceItem> Pay(GameplayMode mode, int level, const std::vector<ResourceItem>& raw);
    engine::Dictionary<GameplayMode, int> _selectedLevels;  // until the game closes
    std::set<GameplayMode> _advised;
    bool _isSweeping = false;
};
