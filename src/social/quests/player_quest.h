#pragma once
// A quest in progress: the saved record, and the condition that listens to the game and moves it from "doing" to "can be claimed".
// A condition never claims; the owner of the quests does.
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "foundation/messages.h"
#include "social/quests/quest_data.h"

class BaseQuest;

// A quest in the player's record: how far it is done, and whether it was claimed.
struct PlayerQuestBase {
    int32_t QuestId = 0;
    int32_t QuestProgress = 0;
    ::QuestState QuestState = ::QuestState::doing;
    std::shared_ptr<::BaseQuest> BaseQuest;  // counts the progress; null until BaseQuest::Begin

    void InitData(int questId, int questProgress, ::QuestState questState);
    DESCRIBE(PlayerQuestBase, (QuestId, Key("quest_id")), (QuestProgress, Key("quest_progress")), (QuestState, Key("quest_state")))
};

// Counts the progress of one quest. What it listens to and how it counts stands in the table of player_quest.cpp. Its functions report
// progress as the last thing they do: whoever hears of it may replace the quest, and destroy this object.
class BaseQuest {
public:
    // Starts to count the quest's progress, and may change `record` before it returns. `record` must not move in memory while the quest is
    // counted.
    static void Begin(PlayerQuestBase& record, const QuestData& data, MessageId questUpdateMessage);
    ~BaseQuest() { Dispose(); }
    BaseQuest(const BaseQuest&) = delete;

    const QuestData& Data() const { return _data; }
    MessageId QuestUpdateMessageId() const { return _updateMessage; }  // the message that is published when the progress has changed
    std::string LocalizeKey() const;
    std::string GetDescription(bool showProgress) const;
    void Dispose();

private:
    friend struct QuestHelper;
    struct Rule;
    static const Rule* FindRule(const QuestData& data);  // how such a quest is counted; null if the game can't count it
    BaseQuest(PlayerQuestBase& record, const QuestData& data, MessageId updateMessage)
        : _record(&record), _data(data), _updateMessage(updateMessage) {}
    void Listen(const Rule& rule);
    void Start(const Rule& rule);
    void UpdateProgress(int64_t numberAdd);
    void UpdateProgressCustom(int number);  // sets the progress instead of adding to it
    void PublishProgress();                 // marks the quest as done if it is, and tells the subscribers

    PlayerQuestBase* _record;
    QuestData _data;
    MessageId _updateMessage;  // published when the progress has changed
    std::vector<ISubscription> _subscriptions;
};

struct QuestHelper {
    // Whether a quest of this kind and target can ever be finished.
    static bool IsPossible(const QuestData& data);
    static std::string_view PageOf(const QuestData& data);  // the view in which the quest is done; empty: the home screen
    static bool CanBeDone(const QuestData& data);           // whether the quest is possible, and this version has the view for it
    // The dungeon or the summons' pool that a target names, as DirectionService::GotoFeature takes it; -1: none.
    static int DungeonOf(QuestTarget target);
    static int SummonPoolOf(QuestTarget target);  // the GachaType from which the player has to draw; -1: any
    // Gives every quest of the table its condition. Those that have no record yet get one; records that the table no longer knows stay.
    static void InitQuests(
        std::map<int32_t, PlayerQuestBase>& playerQuests, const std::vector<const QuestDataConfig*>& rows, MessageId questUpdateMessage);
    static void InitQuests(
        std::vector<PlayerQuestBase>& playerQuests, const std::vector<const QuestDataConfig*>& rows, MessageId questUpdateMessage);
    // Sorts the quests: first those that can be claimed, then the open ones, then the claimed ones; each group by id.
    static void GetSortedQuests(std::vector<PlayerQuestBase*>& quests);
};
