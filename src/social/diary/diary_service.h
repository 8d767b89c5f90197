#pragma once
// The diary: thirty days of quests, which begin when main quest 35 is claimed. A quest that is done early can be claimed from its day on, a
// missed one until the thirty days are over. After that the next claimed main quest opens the diary for thirty more days.
#include "foundation/time_update_service.h"
#include "social/quests/quest_service.h"

struct DiaryConstant {
    static constexpr int EVENT_DAY_DURATION = 30;       // days for which the diary is open
    static constexpr int MAIN_QUEST_ID_CONDITION = 35;  // claiming this quest unlocks the diary
    static constexpr int MAX_QUEST_COMPLETED = 70;      // claimed quests that fill the progress bar
};

namespace Diary {

struct DiaryQuestConfigs {
    int32_t dayIndex = 0;  // 0 is the opening day
    std::vector<QuestDataConfig> quests;
    std::vector<const QuestDataConfig*> Rows() const;
    DESCRIBE(DiaryQuestConfigs, dayIndex, quests)
};

struct DiaryDataConfig {
    std::vector<DiaryQuestConfigs> diaryQuests;
    std::vector<ProgressionBonusReward> bonusRewards;
    const QuestDataConfig* TryGetQuestDataConfig(int day, int questId) const;
    DESCRIBE(DiaryDataConfig, diaryQuests, bonusRewards)
};

}  // namespace Diary

// The quests of one day of the diary, as they are saved.
struct DiaryQuestCollection {
    int32_t DayIndex = -1;
    std::vector<PlayerQuestBase> Quests;
    DESCRIBE(DiaryQuestCollection, (DayIndex, Key("day_index")), (Quests, Key("daily_quests")))
};

struct PlayerDiaryCollection : BasePlayerComponent {
    DateTime TimeStart, TimeEnd;        // of the diary's thirty days
    int32_t QuestCompleted = 0;         // claimed quests of all days together
    std::vector<int32_t> BonusRewards;  // the claimed chests, by the number of quests that they require
    std::map<int32_t, DiaryQuestCollection> Quests;
    DESCRIBE(PlayerDiaryCollection, (TimeStart, Key("time_start")), (TimeEnd, Key("time_end")), (QuestCompleted, Key("quest_completed")),
        (BonusRewards, Key("bonus_reward")), (Quests, Key("diary_quest_collection")))
};

class DiaryService final : public PlayerServiceOf<PlayerDiaryCollection>, public IUpdateRealTime {
public:
    DiaryService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;

    bool CanOpenDiary();  // whether the player has unlocked the diary and its thirty days are running
    // Whether the diary's thirty days are running. TimeStart is in the future if the clock was ahead when the diary was opened.
    bool IsOpenEvent() { return !IsOver() && GetRecord().TimeStart <= TimeService::CurrentTime(); }
    Duration GetTimeRemain();
    int GetDayIndex();  // 0 on the opening day
    bool IsLockQuest(int day) { return day > GetDayIndex(); }
    std::vector<int> GetDayIndexs();  // all days of the diary, also those to come
    std::vector<PlayerQuestBase*> GetQuestInDay(int day);
    PlayerQuestBase* GetQuest(int day, int questId);
    bool IsQuestsInDayClaimable(int day);                           // whether any quest of the day can be claimed now
    bool IsDayDone(int day);                                        // whether all quests of the day have been claimed
    int GetQuestCompleted() { return GetRecord().QuestCompleted; }  // the number of claimed quests
    const Diary::DiaryDataConfig& Table() const { return *_table; }

    void FirstInitEvent();  // opens the diary for thirty days from today
    ResultCode ClaimOneQuest(int day, int questId);
    bool CanClaimBonusReward(int questRequire);
    bool IsClaimBonusReward(int questRequire);                     // whether the chest has been claimed already
    std::vector<ResourceItem> ClaimBonusReward(int questRequire);  // what was in the chest; nothing when it can't be claimed
    bool CanShowNotification();
    void CheatCompletedAllQuests();

private:
    void MendRecord(PlayerDiaryCollection& record) override;
    bool IsEverythingClaimed();  // whether all quests and chests have been claimed
    bool IsOver() { return GetTimeRemain().TotalSeconds() <= 0; }
    void BeginQuests();
    void RegisterForTicks();
    void PushNotification();  // updates the red dot of the diary
    const Diary::DiaryDataConfig* _table = nullptr;
    float _time = 0;  // seconds since on_update_diary was last published
};
