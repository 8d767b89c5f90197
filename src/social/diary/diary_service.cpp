#include "social/diary/diary_service.h"

#include <algorithm>

#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/logic_code.h"
#include "foundation/ui/ui_service.h"
#include "uikit/feature_gate.h"

std::vector<const QuestDataConfig*> Diary::DiaryQuestConfigs::Rows() const {
    std::vector<const QuestDataConfig*> rows;
    for (const QuestDataConfig& row : quests) rows.push_back(&row);
    return rows;
}

const QuestDataConfig* Diary::DiaryDataConfig::TryGetQuestDataConfig(int day, int questId) const {
    const auto row = std::ranges::find(diaryQuests, day, &DiaryQuestConfigs::dayIndex);
    if (row == diaryQuests.end()) return nullptr;
    const auto quest = std::ranges::find(row->quests, questId, &QuestDataConfig::id);
    return quest == row->quests.end() ? nullptr : &*quest;
}

DiaryService::DiaryService() : PlayerServiceOf("player_diary") {}

void DiaryService::Initialize() {
    _table = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Diary::DiaryDataConfig>();
    CreateOrLoadPlayerCollection();
    BeginQuests();
    Listen(
        MessageId::on_open_diary, [this](const Message&) { FirstInitEvent(); }, MessagePriority::HIGHEST);
    Listen(MessageId::new_day, [this](const Message&) { PushNotification(); });  // quests that were done early may be claimable today
    Listen(MessageId::on_diary_quest_update, [this](const Message& m) {
        for (auto& [index, day] : GetRecord().Quests)
            for (const PlayerQuestBase& quest : day.Quests)
                if (quest.QuestId == m.As<int>()) {
                    SavePlayerCollection();
                    if (quest.QuestState == QuestState::done_not_claim) PushNotification();
                    return;
                }
    });
}

void DiaryService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    if (!_table) return;  // Initialize has not run yet
    BeginQuests();
    Pub(this, MessageId::on_update_diary, IsOpenEvent());
    PushNotification();
}

void DiaryService::MendRecord(PlayerDiaryCollection& record) { RekeyById(record.Quests, &DiaryQuestCollection::DayIndex); }

// ---------------------------------------------------------------- the thirty days

Duration DiaryService::GetTimeRemain() { return GetRecord().TimeEnd - TimeService::CurrentTime(); }

int DiaryService::GetDayIndex() {
    return static_cast<int>((TimeService::CurrentTime() - GetRecord().TimeStart).TotalSeconds() / TimeConstant::SECONDS_OF_ONE_DAY);
}

bool DiaryService::CanOpenDiary() {
    return PlayerService::Of<QuestService>().IsCompletedQuest(DiaryConstant::MAIN_QUEST_ID_CONDITION) && IsOpenEvent();
}

// Opens the diary for thirty days from today. If everything in it has been claimed, all quests begin anew; otherwise it goes on as it is.
void DiaryService::FirstInitEvent() {
    PlayerDiaryCollection& record = GetRecord();
    if (IsEverythingClaimed()) record.Quests.clear(), record.BonusRewards.clear(), record.QuestCompleted = 0;
    record.TimeStart = TimeService::TodayMidnight();
    record.TimeEnd = record.TimeStart + Duration::FromSeconds(double{DiaryConstant::EVENT_DAY_DURATION} * TimeConstant::SECONDS_OF_ONE_DAY);
    BeginQuests();
    SavePlayerCollection();
    PushNotification();
}

// Starts counting the quests of all thirty days at once. Days that were added to the table since the diary was opened are left out.
void DiaryService::BeginQuests() {
    if (IsOver()) return;
    auto& days = GetRecord().Quests;
    if (days.empty())
        for (const auto& row : _table->diaryQuests) days[row.dayIndex].DayIndex = row.dayIndex;
    for (const auto& row : _table->diaryQuests)
        if (const auto day = days.find(row.dayIndex); day != days.end())
            QuestHelper::InitQuests(day->second.Quests, row.Rows(), MessageId::on_diary_quest_update);
    RegisterForTicks();
}

void DiaryService::RegisterForTicks() {
    auto& time = SingleBehaviour::Of<TimeUpdateService>();
    time.RemoveUpdateRealTime(this);
    time.RegisterUpdateRealTime(this);
}

void DiaryService::UpdateRealTime(float dt) {
    if (_time < 1) return void(_time += dt);
    _time = 0;
    const bool isOver = IsOver();
    if (isOver) SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateRealTime(this);
    Pub(this, MessageId::on_update_diary, IsOpenEvent());
    if (isOver) PushNotification();
}

// ---------------------------------------------------------------- the quests

std::vector<int> DiaryService::GetDayIndexs() {
    std::vector<int> days;
    for (const auto& [index, day] : GetRecord().Quests) days.push_back(index);
    return days;
}

std::vector<PlayerQuestBase*> DiaryService::GetQuestInDay(int day) {
    std::vector<PlayerQuestBase*> quests;
    const auto found = GetRecord().Quests.find(day);
    if (found != GetRecord().Quests.end())
        for (PlayerQuestBase& quest : found->second.Quests) quests.push_back(&quest);
    return quests;
}

PlayerQuestBase* DiaryService::GetQuest(int day, int questId) {
    for (PlayerQuestBase* quest : GetQuestInDay(day))
        if (quest->QuestId == questId) return quest;
    return nullptr;
}

bool DiaryService::IsQuestsInDayClaimable(int day) {
    return !IsLockQuest(day) && std::ranges::any_of(GetQuestInDay(day),
                                    [](const PlayerQuestBase* quest) { return quest->QuestState == QuestState::done_not_claim; });
}

bool DiaryService::IsDayDone(int day) {
    const auto quests = GetQuestInDay(day);
    return !quests.empty() &&
           std::ranges::all_of(quests, [](const PlayerQuestBase* quest) { return quest->QuestState == QuestState::done; });
}

bool DiaryService::IsEverythingClaimed() {
    return !GetRecord().Quests.empty() && std::ranges::all_of(GetDayIndexs(), [this](int day) { return IsDayDone(day); }) &&
           std::ranges::all_of(
               _table->bonusRewards, [this](const ProgressionBonusReward& chest) { return IsClaimBonusReward(chest.questRequire); });
}

ResultCode DiaryService::ClaimOneQuest(int day, int questId) {
    if (GetQuestInDay(day).empty()) return LogicCode::DIARY_QUEST_NOT_HAVE_DATA_OF_DAY;
    PlayerQuestBase* quest = GetQuest(day, questId);
    if (!quest || quest->QuestState != QuestState::done_not_claim || IsLockQuest(day) || !IsOpenEvent())
        return LogicCode::DIARY_QUEST_NOT_HAVE_CLAIMABLE_QUEST_TO_CLAIM;
    quest->QuestState = QuestState::done;
    ++GetRecord().QuestCompleted;
    if (const QuestDataConfig* row = _table->TryGetQuestDataConfig(day, questId)) {
        const auto rewards = ResourceService::GetRewardConverted(row->GetResourceItemRewards());
        ResourceService::AddAll(rewards, EarnSource::diary_quest, fmt::format("day_{}", day));
        UIService::ShowRewards(rewards);
    }
    SavePlayerCollection();
    Pub(this, MessageId::on_claim_diary_quest, day);
    PushNotification();
    return LogicCode::SUCCESS;
}

bool DiaryService::IsClaimBonusReward(int questRequire) {
    return std::ranges::find(GetRecord().BonusRewards, questRequire) != GetRecord().BonusRewards.end();
}

bool DiaryService::CanClaimBonusReward(int questRequire) {
    return GetQuestCompleted() >= questRequire && !IsClaimBonusReward(questRequire);
}

std::vector<ResourceItem> DiaryService::ClaimBonusReward(int questRequire) {
    const auto chest = std::ranges::find(_table->bonusRewards, questRequire, &ProgressionBonusReward::questRequire);
    if (chest == _table->bonusRewards.end() || !CanClaimBonusReward(questRequire) || !IsOpenEvent()) return {};
    GetRecord().BonusRewards.push_back(questRequire);
    const auto rewards = ResourceService::GetRewardConverted(chest->GetResourceItemRewards());
    ResourceService::AddAll(rewards, EarnSource::diary_bonus, std::to_string(questRequire));
    SavePlayerCollection();
    PushNotification();
    return rewards;
}

bool DiaryService::CanShowNotification() {
    if (!FeatureGate::IsOpen(FeatureType::diary) || !CanOpenDiary()) return false;
    return std::ranges::any_of(GetDayIndexs(), [this](int day) { return IsQuestsInDayClaimable(day); }) ||
           std::ranges::any_of(
               _table->bonusRewards, [this](const ProgressionBonusReward& chest) { return CanClaimBonusReward(chest.questRequire); });
}

void DiaryService::PushNotification() { Singleton::Of<NotificationService>().PushNotification(NotificationType::diary); }

void DiaryService::CheatCompletedAllQuests() {
    for (auto& [index, day] : GetRecord().Quests)
        for (PlayerQuestBase& quest : day.Quests) {
            if (quest.BaseQuest) quest.QuestProgress = quest.BaseQuest->Data().requireNumber;
            quest.QuestState = QuestState::done_not_claim;
        }
    SavePlayerCollection();
    PushNotification();
}
