#pragma once
#include "foundation/time_update_service.h"
#include "playerdata/past_seasons.h"
#include "shop/passes/pass.h"

struct BattlePassHeroCsv {
    int32_t battlePassId = 0;  // number of the season that brings this hero, from 0; after the last row the first follows
    int32_t heroId = 0;
    DESCRIBE(BattlePassHeroCsv, battlePassId, heroId)
};

namespace BattlePass {
struct BattlePassConfigData : PassConfigData {
    std::vector<BattlePassHeroCsv> heroes;
    // Searches the table for a hero whom the player does not own, first from the season's row on, then from the start. If he owns all heroes, the
    // first row is returned. GetNextHeroSeason begins with the row after the season's.
    const BattlePassHeroCsv& GetHeroInSeason(int season, const std::vector<int>& owned) const {
        return FindUnownedHero(season, false, owned);
    }
    // The hero who replaces the season's own hero if the player got that one elsewhere.
    const BattlePassHeroCsv& GetNextHeroSeason(int season, const std::vector<int>& owned) const {
        return FindUnownedHero(season, true, owned);
    }
    DESCRIBE(BattlePassConfigData, heroes)

private:
    // The first hero whom the player does not own, from the season's place in the table on (`startsAfterSeason`: from the place after it), then
    // from the table's start. The table's first hero if the player owns all.
    const BattlePassHeroCsv& FindUnownedHero(int season, bool startsAfterSeason, const std::vector<int>& owned) const;
};
}  // namespace BattlePass
using BattlePass::BattlePassConfigData;

// Quests of the pass. The game never fills them; they are kept for records that have them.
struct PlayerBattlePassQuest {
    int32_t QuestId = 0;
    int64_t QuestProgress = 0;
    int32_t QuestState = 0;  // a member of the enum QuestState
    DateTime QuestCreateTime = TimeService::CurrentTime();
    DESCRIBE(PlayerBattlePassQuest, (QuestId, Key("quest_id")), (QuestProgress, Key("quest_progress")), (QuestState, Key("quest_state")),
        (QuestCreateTime, Key("quest_created_time")))
};

// A premium track that was paid for; it opens in one season.
struct PaidSeason : Receipt {
    std::string Product;
    DateTime End;         // end of the season in which the track is open; unset: the purchase is still to be used
    bool IsUsed = false;  // whether a new season has begun since the one that this purchase opened
    DESCRIBE(PaidSeason, (Product, Key("product")), (End, Key("end")), (IsUsed, Key("is_used")))
};

struct PlayerBattlePassCollection : PlayerPassCollection {
    DateTime TimeRefresh = TimeService::TodayMidnight(), TimeRefreshNewSeason = TimeConstant::TimeBase;  // begin and end of the season
    DateTime TimeFoundAhead = TimeConstant::TimeBase;  // the day on which it was noticed that the season lies in the future
    int32_t SeasonIndex = -1, HeroShowing = 0;         // number of the season, from 0, and id of its hero
    ResourceItem PremiumRewardLevel1Claimed;           // the hero, or what was given instead; amount 0: not taken yet
    std::vector<PlayerBattlePassQuest> Quests;
    std::vector<PaidSeason> PaidSeasons;
    std::vector<std::string> PacksAhead;  // from older versions of the game: products bought for the next season
    std::vector<DateTime> PacksBought;    // from older versions of the game: when the packs of the present season were paid
    PastSeasons Past;

    void OnNewSeason();
    bool OpenPremiumTrack();                       // spends the oldest unused purchase if this season has none; true: something has changed
    bool HasUnusedPurchase() const;                // whether the player has paid for a season that has not begun yet
    void MarkPremiumPurchaseUnused();              // frees the purchase that has opened this season, so that another season can use it
    bool Join(PlayerBattlePassCollection& other);  // adds the purchases from another copy of the player's game; false: nothing has changed
    void ConvertOldPurchases();                    // fills PaidSeasons from a save of an older version of the game
    DESCRIBE(PlayerBattlePassCollection, (TimeRefresh, Key("time_refresh")), (TimeRefreshNewSeason, Key("time_refresh_season")),
        (TimeFoundAhead, Key("time_found_ahead")), (SeasonIndex, Key("season_index")), (HeroShowing, Key("hero_showing")),
        (PremiumRewardLevel1Claimed, Key("premium_reward_level_1_claimed")), (Quests, Key("quests")), (PaidSeasons, Key("paid_seasons")),
        (PacksAhead, Key("packs_ahead")), (PacksBought, Key("packs_bought")), (Past, Key("left_seasons")))
};

// The season's pass: thirty days, a free track, and a premium one that begins with the season's hero and has to be opened anew each
// season. Until the player takes the season's hero, he may swap that hero for another one whom he does not own. A player who owns all heroes of
// the pass gets no further season, except those that he has already paid for.
class BattlePassService final : public PassServiceOf<PlayerBattlePassCollection, BattlePassConfigData>, public IUpdateRealTime {
public:
    static constexpr int SEASON_DAYS = 30;
    BattlePassService();
    void Initialize() override;
    const Info& GetInfo() const override;  // the feature, messages and pages of this pass

    // ---- the season. PrepareToEnter begins a new one when the last has ended.
    ResultCode PrepareToEnter() override;
    // Whether a season runs or can begin. Once the player owns all heroes of the pass, a season begins only if he has already paid for it.
    bool CheckCanOpenBattlePass() {
        return TimeService::CurrentTime() < GetSeasonEnd() || !GetHeroListToSwap().empty() || GetRecord().HasUnusedPurchase();
    }
    DateTime GetSeasonEnd();
    Duration GetRemainTimeToEndSeason() { return GetSeasonEnd() - TimeService::CurrentTime(); }
    void UpdateRealTime(float dt) override;

    // ---- the season's hero
    int GetHero() override { return GetRecord().HeroShowing; }
    std::vector<int> GetHeroListToSwap();  // the heroes of the pass whom the player does not own yet
    bool CanShowSwapHero();                // whether the player may still choose another hero as the season's reward
    ResultCode OnChangeHero(int heroId);   // makes this hero the season's hero

    bool IsSold(const std::string&) override { return IsUnlockPremium(); }

private:
    bool IsSeasonInFuture();      // whether the saved season has yet to begin: a clock ahead of time opened it too early
    void ReturnToPastSeason();    // goes on with a season that ended too early because the clock was wrong
    void GiveUnclaimedRewards();  // gives the player what is left to claim of the ended season
    void BeginSeason();
    // Puts another hero into the pass if the player got the present one elsewhere, or if the table no longer lists him.
    void ReplaceSeasonHeroIfNeeded();
    // Whether the player has claimed the season's hero.
    bool IsHeroTaken() { return GetRewardState(PassTrack::premium, 1) == PassRewardState::claimed; }
    void NotePurchase(const std::string& gameProductId, const Payment& payment) override;
    void MendRecord(PlayerBattlePassCollection& record) override;
    void NoteHero(const ResourceItem& granted) override { GetRecord().PremiumRewardLevel1Claimed = granted; }
    ResourceItem GetClaimedHeroReward() override;

    bool _triggerCountTime = false;  // whether UpdateRealTime has yet to report the end of the season
    bool _isClosed = false;          // whether there was no season to enter when PrepareToEnter last ran
};
