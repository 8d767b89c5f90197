#pragma once
// The main quests, one after the other, and the daily quests. Quests that are done in a view which this version lacks are skipped.
#include "playerdata/player_service.h"
#include "social/quests/player_quest.h"
#include "social/quests/quest_config_data.h"
#include "uikit/notification_service.h"

ENUM(UserQuestType, NONE, OLD_USER, NEW_USER)  // which chain of main quests the player follows, for good; NONE: not decided yet

struct PlayerQuestCollection : BasePlayerComponent {
    PlayerQuestBase CurrentMainQuest{1};
    bool CompletedAllMainQuest = false;
    DateTime TimeRefreshDailyQuest = TimeService::TodayMidnight();  // a copy of TimeRefreshDailyQuestNew that the game does not read
    ::UserQuestType UserQuestType = ::UserQuestType::NONE;
    bool TrackingClickQuest = false;                                 // the first tap on the first quest has been reported to analytics
    std::map<int32_t, PlayerQuestBase> DailyQuests, DailyQuestsNew;  // DailyQuests: an older list, kept up to date but shown on no page
    // The days on which the daily quests and the weekly progress bar last began anew.
    DateTime TimeRefreshDailyQuestNew = TimeService::TodayMidnight(), TimeRefreshWeeklyQuestNew = TimeService::TodayMidnight();
    int32_t DailyQuestPoint = 0, WeeklyQuestPoint = 0;           // daily quests claimed today, and this week
    std::vector<int32_t> DailyBonusRewards, WeeklyBonusRewards;  // the claimed chests, by the points that they require
    DESCRIBE(PlayerQuestCollection, (CurrentMainQuest, Key("current_main_quest")), (CompletedAllMainQuest, Key("completed_all_main_quest")),
        (TimeRefreshDailyQuest, Key("time_refresh_daily_quest")), (UserQuestType, Key("user_quest_type")),
        (TrackingClickQuest, Key("tracking_click_quest")), (DailyQuests, Key("daily_quest")), (DailyQuestsNew, Key("daily_quest_new")),
        (TimeRefreshDailyQuestNew, Key("time_refresh_daily_quest_new")), (TimeRefreshWeeklyQuestNew, Key("time_refresh_weekly_quest_new")),
        (DailyQuestPoint, Key("daily_quest_point")), (WeeklyQuestPoint, Key("weekly_quest_point")),
        (DailyBonusRewards, Key("daily_bonus_reward")), (WeeklyBonusRewards, Key("weekly_bonus_reward")))
};

// The daily quests and their two progress bars, for the day and for the week. Each claimed quest is a point on both, and points open
// chests. The quests and the day's bar begin anew at midnight, the week's bar seven days after it began.
class DailyQuestNewService {
public:
    enum class Bar { Day, Week };                       // the two progress bars with chests
    void SetCollection(PlayerQuestCollection& record);  // sets the record that holds the progress, and begins its quests
    void CheckNewWeekRefresh();                         // empties the week's bar if a new week has begun
    void RefreshDailyQuest();                           // begins a new day: the quests start anew, and the day's bar is empty

    std::vector<PlayerQuestBase*> GetDailyQuests();  // in the order of the page: those that can be claimed first, the claimed ones last
    PlayerQuestBase* GetPlayerQuest(int questId);
    const Quest::DailyQuestDataConfig& Table() const;
    // The rewards of a quest: its own, and experience for each pass that can still rise. `onlyShown` leaves out passes that are still locked.
    std::vector<ResourceItem> GetRewards(const QuestDataConfig& row, bool onlyShown);
    ResultCode ClaimOneQuest(int questId);
    // Shows the ad first. The quest is paid when that ends, even if a new day has begun meanwhile.
    void ClaimByAd(int questId, std::function<void(ResultCode)> done);

    int GetPoints(Bar bar) const { return bar == Bar::Day ? _record->DailyQuestPoint : _record->WeeklyQuestPoint; }
    const std::vector<ProgressionBonusReward>& Chests(Bar bar) const;
    bool IsClaimed(Bar bar, int questRequire) const;  // whether the bar's chest for so many points has been claimed
    bool CanClaim(Bar bar, int questRequire) const;
    // What was in the chest; nothing when it can't be claimed.
    std::vector<ResourceItem> ClaimChest(Bar bar, int questRequire);
    ShowNotificationType IsHaveClaimableQuest();  // the red dot to show; none when neither a quest nor a chest can be claimed

private:
    // The claimed chests of a bar, by the points that they require.
    std::vector<int32_t>& ClaimedChests(Bar bar) const {
        return bar == Bar::Day ? _record->DailyBonusRewards : _record->WeeklyBonusRewards;
    }
    std::vector<const QuestDataConfig*> Rows() const;
    void InitDailyQuests();  // adds quests that the record lacks, and begins to count the progress of all
    void GiveRewards(const QuestDataConfig& row);
    PlayerQuestCollection* _record = nullptr;
};

class QuestService final : public PlayerServiceOf<PlayerQuestCollection> {
public:
    QuestService();
    void Initialize() override;
    void UpdatePlayerCollection() override;

    const PlayerQuestBase& GetCurrentMainQuest();
    int GetCurrentMainQuestId() { return GetRecord().CurrentMainQuest.QuestId; }
    bool IsCurrentMainQuestClaimable() { return GetRecord().CurrentMainQuest.QuestState == QuestState::done_not_claim; }
    bool IsAskingFor(QuestType type, QuestTarget target);  // whether the current main quest asks for this and is not done yet
    bool IsCompletedQuest(int questId) { return questId < GetCurrentMainQuestId(); }
    bool IsCompletedAllMainQuest();
    const QuestDataConfig* GetMainQuestDataConfig(int questId) { return _table->TryGetQuest(questId, IsNewUser()); }
    std::optional<ResourceItem> GetCurrentMainQuestReward();
    // Whether the first tap on the first quest has been reported to analytics.
    bool IsTrackingClickQuest() { return GetRecord().TrackingClickQuest; }
    void SetTrackingClickQuest();  // notes that the first tap on the first quest has been reported to analytics
    // Gives out and shows the reward of the current quest, and goes on to the next one. Does nothing if the quest can't be claimed yet.
    void ClaimMainQuest();
    void CheatMainQuest(int questId);  // for developers: makes this quest the current one; past the last quest, all count as done
    ::DailyQuestNewService& DailyQuestNewService() { return _daily; }

protected:
    void MendRecord(PlayerQuestCollection& record) override;

private:
    void OnNewDay() override { _daily.RefreshDailyQuest(); }
    // Whether the player has the main quests for new players.
    bool IsNewUser() { return GetRecord().UserQuestType == UserQuestType::NEW_USER; }
    void BeginQuests();            // starts every quest of a record that was just loaded
    void InitMainQuest();          // starts to count for the present main quest; a new player gets the first one
    bool BeginNextQuest();         // from a claimed quest to the next one that can be done; false when there is none
    void HandleMainQuestUpdate();  // saves the main quest after progress, and notes in a play test's record when it is done
    const Quest::MainQuestDataConfig* _table = nullptr;
    ::DailyQuestNewService _daily;
};

// Opens the view in which a quest is done, at the thing that the quest is about.
void QuestGotoFeature(const QuestDataConfig& row);
bool QuestOpensPage(const QuestDataConfig& row);  // false: the quest is done on the home screen
