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

// The player's progress in one dungeon. The record is made when he first wins there or watches an ad for its key.
struct PlayerDungeon {
    GameplayMode DungeonMode = GameplayMode::campaign;
    int32_t Level = 0;          // the highest that is open; in the trait dungeon the highest that was reached
    int32_t WatchAdNumber = 0;  // ads watched today for a key
    DESCRIBE(PlayerDungeon, (DungeonMode, Key("dungeon_mode")), (Level, Key("level")), (WatchAdNumber, Key("watch_ad_number")))
};

struct PlayerDungeonCollection : BasePlayerComponent {
    DateTime TimeRefresh;  // the midnight before the keys were last filled up
    engine::Dictionary<GameplayMode, PlayerDungeon> DungeonModes;
    std::vector<int32_t> HeroSelectedIds;                // heroes chosen to watch the climb: they make the ring better
    SavedOptional<PlayerDungeonRing> DungeonRingDetail;  // the unfinished climb of the Ring Maker's Tower
    bool HasSteepGoldLevels = false;  // false in saves of an older game, where the levels of the gold dungeon above 60 grew half as fast

    int GetDungeonLevel(GameplayMode mode) const;
    bool IsPlayedTraitDungeon() const { return DungeonModes.Contains(GameplayMode::trait_dungeon); }
    bool OnDungeonWin(GameplayMode mode, int level);  // true if the win has opened the next level
    bool OnDungeonTraitWin(int levelReach);           // notes the level; false if the player has already reached a higher one
    DESCRIBE(PlayerDungeonCollection, (TimeRefresh, Key("time_refresh")), (DungeonModes, Key("dungeon_mode")),
        (HeroSelectedIds, Key("dungeon_ring_hero_selected")), (DungeonRingDetail, Key("dungeon_ring_detail")),
        (HasSteepGoldLevels, Key("is_pig_steep")))
    PlayerDungeon& GetOrAdd(GameplayMode mode);
};

// Keeps the dungeons' keys, which are filled up every day, the levels that the player has opened, and pays for wins. A key is taken when a fight
// is won, so that losing costs nothing. Only the Ring Maker's Tower takes it at the entrance.
class DungeonService final : public PlayerServiceOf<PlayerDungeonCollection> {
public:
    DungeonService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    static const Gameplay::Dungeon::DungeonConfigData& Config(GameplayMode mode);  // an empty table for a mode without levels

    // ---- keys
    static MoneyType GetDungeonKey(GameplayMode mode) { return DungeonFactsOf(mode).key; }
    static int GetDungeonRegenMaxKey(GameplayMode mode) { return DungeonFactsOf(mode).keysADay; }
    static int GetDungeonRegenWatchAdMaxNumber(GameplayMode mode) { return DungeonFactsOf(mode).adsADay; }
    static EarnSource GetEarnSource(GameplayMode mode) { return DungeonFactsOf(mode).earnSource; }
    AdLimit AdsOf(GameplayMode mode);  // ads that give a key for the dungeon
    int GetDungeonWatchAdNumber(GameplayMode mode) { return AdsOf(mode).WatchedToday(); }
    int GetNumberWatchAdRemain(GameplayMode mode) { return AdsOf(mode).Left(); }
    int CountKeys(GameplayMode mode);
    void OnDungeonWatchAdSuccess(GameplayMode mode);  // gives the player a key to the dungeon for an ad that was watched
    Duration GetRemainTimeToRefreshTime();            // time until midnight, when the dungeons' day begins anew

    // ---- levels
    // The highest level that is open; in the trait dungeon the highest that was reached.
    int GetCurrentDungeonLevel(GameplayMode mode) { return GetRecord().GetDungeonLevel(mode); }
    int GetSelectedDungeonLevel(GameplayMode mode);
    void SetSelectedDungeonLevel(GameplayMode mode, int levelSelect);  // at most the highest that is open
    void CheatSelectedDungeonLevel(GameplayMode mode, int levelSelect) { _selectedLevels[mode] = levelSelect; }
    bool IsPlayedTraitDungeon() { return GetRecord().IsPlayedTraitDungeon(); }
    std::vector<ResourceItem> GetDungeonClearReward(GameplayMode mode, int levelSelect) const;
    std::vector<ResourceItem> GetEventLetterRewards() const;  // what a won dungeon gives in addition while the letter event runs
    float GetDungeonTime(GameplayMode mode) const;            // the time limit of a fight, in seconds

    // ---- fights
    bool CanEnterDungeon(GameplayMode mode) { return !_isSweeping && CountKeys(mode) > 0; }
    ResultCode EnterDungeon(GameplayMode mode);  // closes all modals and opens the stage
    void OnDungeonWin(GameplayMode mode);        // pays the reward and shows it
    void OnDungeonLose(GameplayMode mode);       // advises the player to try the level below
    // Whether the dungeon's page should now point the player to the level below. True only once after a defeat.
    bool TakeLowerLevelAdvice(GameplayMode mode) { return _modesWithLowerLevelAdvised.erase(mode) > 0; }
    void OnDungeonTraitFinish(int levelReach, std::vector<ResourceItem>& rewards);  // gives the rewards; the caller shows them
    // Gives the player the rewards of `quantity` wins without a fight. Each win costs a key or, when there is none left, one of today's ads for
    // a key. Returns all rewards that were given; they are fewer when keys and ads run out.
    engine::Task<std::vector<ResourceItem>> OnDungeonSweep(GameplayMode mode, int quantity);

    // ---- the climb of the Ring Maker's Tower: choose a door and win the fight behind it, fifteen times. A call at the wrong moment returns
    // FAILED and changes nothing.
    static const Gameplay::Dungeon::DungeonRingConfigData& RingConfig();
    // The points towards a better ring that a hero of this rarity brings when the player chooses him to watch the climb.
    static int GetRingDungeonHeroPoint(HeroRarityType heroRarity);
    static int RingLevelBonusOfMembership();  // by how many levels a member's climb begins above the chosen level; 0 for others
    ResultCode OnEnterRingDungeon(int heroPoint, bool isSweep);  // begins a climb, or goes on with an unfinished one
    ResultCode OnRingDungeonRefreshCard();                       // offers other doors, after an ad
    ResultCode OnSelectRingDungeonCard(const RingDungeonCardData& card);
    RingDungeonEndBattleLogicCode OnWinRingDungeonFloor();
    RingDungeonEndBattleLogicCode OnDungeonRingFinish(bool isWin);
    RingDungeonEndBattleLogicCode OnGetOutOfRingDungeon() { return OnDungeonRingFinish(false); }
    bool IsInRingDungeonNotFinish() { return UnfinishedClimb() != nullptr; }
    bool IsDungeonRingIsFighting() {
        return UnfinishedClimb() && UnfinishedClimb()->IsFighting && UnfinishedClimb()->SelectingRingDungeonCard;
    }
    bool IsSweepRingDungeon() { return UnfinishedClimb() && UnfinishedClimb()->IsSweep; }
    bool IsRingDungeonCanWatchAdRefreshCard();
    int GetRingDungeonCurrentFloor() { return UnfinishedClimb() ? UnfinishedClimb()->CurrentFloor : 1; }
    int GetDungeonRingCurrentSelectedLevel() {
        return UnfinishedClimb() ? UnfinishedClimb()->CurrentLevel : GetSelectedDungeonLevel(GameplayMode::ring_dungeon);
    }
    // By how many levels the ring is above the dungeon level at which the player entered.
    int GetRingLevelBonus(const PlayerRing& ring) {
        return ring.Level - (UnfinishedClimb() ? UnfinishedClimb()->EnteredLevel : GetSelectedDungeonLevel(GameplayMode::ring_dungeon));
    }
    const PlayerRing* GetRingCreating() { return UnfinishedClimb() ? &UnfinishedClimb()->RingCreating : nullptr; }
    // The door that the player has chosen, during the fight behind it; otherwise null.
    const RingDungeonCardData* GetRingDungeonCardSelecting() {
        return IsDungeonRingIsFighting() ? &*UnfinishedClimb()->SelectingRingDungeonCard : nullptr;
    }
    // The doors among which the player chooses on this floor. None if no climb is under way.
    std::vector<RingDungeonCardData> GetRingDungeonCardOptions() {
        return UnfinishedClimb() ? UnfinishedClimb()->RingDungeonCards : std::vector<RingDungeonCardData>();
    }
    std::vector<EffectDataSave> GetDungeonRingTempBuff() {
        return UnfinishedClimb() ? UnfinishedClimb()->RingTempBuff : std::vector<EffectDataSave>();
    }
    const std::vector<int32_t>& GetDungeonRingHeroSelectedIds() { return GetRecord().HeroSelectedIds; }
    void OnDungeonRingSelectHeroes(const std::vector<int32_t>& heroSelectedIds);

    // ---- the red dot
    ShowNotificationType GetDungeonNotification();  // the one for all dungeons together: a dot if any has one, else the sign of an ad
    ShowNotificationType GetDungeonNotificationType(const DungeonFacts& dungeon);
    void CheckPushNoti(MoneyType moneyType);  // updates the red dot if `moneyType` is a dungeon's key

private:
    // The run through the ring dungeon that the player can go on with; null if there is none.
    PlayerDungeonRing* UnfinishedClimb() { return GetRecord().DungeonRingDetail ? &*GetRecord().DungeonRingDetail : nullptr; }
    void OnNewDay() override;
    void MendRecord(PlayerDungeonCollection& record) override;
    void FillNewRecord(PlayerDungeonCollection& record) override;
    void CountAd(GameplayMode mode);
    static void FillUpKeys();  // raises the keys of each dungeon to the number that a new day brings
    void SpendKey(GameplayMode mode);
    std::vector<ResourceItem> GiveRewards(GameplayMode mode, int level, const std::vector<ResourceItem>& raw);
    engine::Dictionary<GameplayMode, int> _selectedLevels;  // not saved
    std::set<GameplayMode> _modesWithLowerLevelAdvised;     // dungeons whose page has yet to suggest a lower level after a defeat
    bool _isSweeping = false;                               // whether OnDungeonSweep is giving out rewards, which takes several frames
};
