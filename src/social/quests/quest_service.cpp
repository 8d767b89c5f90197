#include "social/quests/quest_service.h"

#include <algorithm>
#include <cmath>

#include "analytics/tool_tracking_service.h"
#include "campaign/idle/idle_reward_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/rekey_by_id.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"
#include "uikit/menu_messages.h"
#include "uikit/notification_service.h"
#include "uikit/unlock_feature_service.h"

extern const ModalType modal_idle_rewards;

static constexpr int kDiaryQuest = 35;  // claiming this quest opens the diary

std::vector<ResourceItem> ProgressionBonusReward::GetResourceItemRewards() const { return ToResourceItems(rewards); }

const QuestDataConfig* Quest::DailyQuestDataConfig::Find(int id) const {
    const auto found = std::ranges::find(quests, id, &QuestDataConfig::id);
    return found == quests.end() ? nullptr : &*found;
}

// ---------------------------------------------------------------- the main quests

QuestService::QuestService() : PlayerServiceOf("player_quests", &PlayerQuestCollection::TimeRefreshDailyQuestNew) {}

void QuestService::Initialize() {
    _table = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::MainQuestDataConfig>();
    CreateOrLoadPlayerCollection();
    BeginQuests();
    Listen(MessageId::on_main_quest_update, [this](const Message&) { HandleMainQuestUpdate(); });
    Listen(MessageId::on_daily_quest_new_update, [this](const Message& m) {
        const PlayerQuestBase* quest = _daily.GetPlayerQuest(m.As<int>());
        if (!quest) return;
        SavePlayerCollection();
        if (quest->QuestState == QuestState::done_not_claim)
            Singleton::Of<NotificationService>().PushNotification(NotificationType::daily_quest);
    });
    Listen(
        MessageId::new_day, [this](const Message&) { _daily.CheckNewWeekRefresh(); }, MessagePriority::HIGHEST);
}

void QuestService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    BeginQuests();
    Pub(this, MessageId::quest_reload);
}

void QuestService::MendRecord(PlayerQuestCollection& record) {
    for (auto* quests : {&record.DailyQuests, &record.DailyQuestsNew}) RekeyById(*quests, &PlayerQuestBase::QuestId);
}

void QuestService::BeginQuests() {
    PlayerQuestCollection& record = GetRecord();
    if (record.UserQuestType == UserQuestType::NONE)
        record.UserQuestType = record.CurrentMainQuest.QuestId < 2 ? UserQuestType::NEW_USER : UserQuestType::OLD_USER;
    InitMainQuest();
    _daily.SetCollection(record);
}

void QuestService::InitMainQuest() {
    PlayerQuestBase& quest = GetRecord().CurrentMainQuest;
    if (quest.QuestId < 1) quest.InitData(1, 0, QuestState::doing);
    if (const QuestDataConfig* row = GetMainQuestDataConfig(quest.QuestId))
        return BaseQuest::Begin(quest, row->questData, MessageId::on_main_quest_update);
    // The save comes from a version with more quests. GetCurrentMainQuest() goes on once a later quest exists.
    quest.QuestState = QuestState::done;
}

bool QuestService::BeginNextQuest() {
    PlayerQuestBase& quest = GetRecord().CurrentMainQuest;
    int next = quest.QuestId + 1;
    while (GetMainQuestDataConfig(next) && !QuestHelper::CanBeDone(GetMainQuestDataConfig(next)->questData)) ++next;
    if (!GetMainQuestDataConfig(next)) return false;
    quest.InitData(next, 0, QuestState::doing);
    InitMainQuest();
    return true;
}

const PlayerQuestBase& QuestService::GetCurrentMainQuest() {
    PlayerQuestBase& quest = GetRecord().CurrentMainQuest;
    if (quest.QuestState == QuestState::done) BeginNextQuest();
    return quest;
}

bool QuestService::IsAskingFor(QuestType type, QuestTarget target) {
    const PlayerQuestBase& quest = GetCurrentMainQuest();
    return quest.BaseQuest && quest.QuestState == QuestState::doing && quest.BaseQuest->Data().questType == type &&
           quest.BaseQuest->Data().questTarget == target;
}

bool QuestService::IsCompletedAllMainQuest() { return GetCurrentMainQuest().QuestState == QuestState::done; }

void QuestService::HandleMainQuestUpdate() {
    const PlayerQuestBase& quest = GetCurrentMainQuest();
    if (quest.QuestState == QuestState::done) return;
    if (quest.QuestState == QuestState::done_not_claim && quest.BaseQuest)
        ToolTrackingService::TrackQuestComplete(quest.QuestId, quest.BaseQuest->GetDescription(true));
    SavePlayerCollection();
}

std::optional<ResourceItem> QuestService::GetCurrentMainQuestReward() {
    const QuestDataConfig* row = GetMainQuestDataConfig(GetCurrentMainQuestId());
    return row && !row->rewards.empty() ? std::optional(row->rewards.front().ToResourceItem()) : std::nullopt;
}

void QuestService::SetTrackingClickQuest() {
    GetRecord().TrackingClickQuest = true;
    SavePlayerCollection();
}

void QuestService::ClaimMainQuest() {
    PlayerQuestCollection& record = GetRecord();
    PlayerQuestBase& quest = record.CurrentMainQuest;
    if (quest.QuestState != QuestState::done_not_claim) return;
    const int claimed = quest.QuestId;
    if (claimed >= kDiaryQuest && !Asked().isDiaryOpen()) Pub(this, MessageId::on_open_diary);
    quest.QuestState = QuestState::done;
    if (const QuestDataConfig* row = GetMainQuestDataConfig(claimed)) {
        const auto rewards = ResourceService::GetRewardConverted(row->GetResourceItemRewards());
        ResourceService::AddAll(rewards, EarnSource::main_quest, std::to_string(claimed));
        UIService::ShowRewards(rewards);
    }
    // If GetCurrentMainQuest was called while the reward was given out, the chain has moved on already.
    if (quest.QuestId == claimed && !BeginNextQuest()) record.CompletedAllMainQuest = true;
    SavePlayerCollection();
    const int next = quest.QuestId;
    Pub(this, MessageId::on_main_quest_update, next);
    Pub(this, MessageId::on_main_quest_new_created, next);
}

void QuestService::CheatMainQuest(int questId) {
    PlayerQuestCollection& record = GetRecord();
    const int last = _table->GetLastQuestId(IsNewUser());
    record.CompletedAllMainQuest = questId > last;
    record.CurrentMainQuest.InitData(std::clamp(questId, 1, last), 0, QuestState::doing);
    InitMainQuest();
    SavePlayerCollection();
    Pub(this, MessageId::on_main_quest_update, questId);
}

// ---------------------------------------------------------------- the daily quests

static QuestService& Quests() { return PlayerService::Of<QuestService>(); }
// Updates the red dot of the daily quests, which may also hide it.
static void PushRedDot() { Singleton::Of<NotificationService>().PushNotification(NotificationType::daily_quest); }

const Quest::DailyQuestDataConfig& DailyQuestNewService::Table() const {
    return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Quest::DailyQuestDataConfig>();
}

std::vector<const QuestDataConfig*> DailyQuestNewService::Rows() const {
    std::vector<const QuestDataConfig*> rows;
    for (const QuestDataConfig& row : Table().quests)
        if (QuestHelper::CanBeDone(row.questData)) rows.push_back(&row);
    return rows;
}

void DailyQuestNewService::InitDailyQuests() {
    QuestHelper::InitQuests(_record->DailyQuestsNew, Rows(), MessageId::on_daily_quest_new_update);
    QuestHelper::InitQuests(_record->DailyQuests, Rows(), MessageId::on_daily_quest_update);
}

void DailyQuestNewService::SetCollection(PlayerQuestCollection& record) {
    _record = &record;
    InitDailyQuests();
}

void DailyQuestNewService::CheckNewWeekRefresh() {
    if (!TimeService::IsOnNewWeek(_record->TimeRefreshWeeklyQuestNew)) return;
    _record->TimeRefreshWeeklyQuestNew = TimeService::TodayMidnight();
    _record->WeeklyQuestPoint = 0;
    _record->WeeklyBonusRewards.clear();
    Quests().SavePlayerCollection();
    PushRedDot();
}

void DailyQuestNewService::RefreshDailyQuest() {
    _record->TimeRefreshDailyQuest = _record->TimeRefreshDailyQuestNew;
    for (auto* quests : {&_record->DailyQuests, &_record->DailyQuestsNew}) {
        for (auto& [id, quest] : *quests) quest.InitData(id, 0, QuestState::doing);  // stops counting yesterday's quests
        quests->clear();
    }
    _record->DailyQuestPoint = 0;
    _record->DailyBonusRewards.clear();
    InitDailyQuests();
    PushRedDot();
}

PlayerQuestBase* DailyQuestNewService::GetPlayerQuest(int questId) {
    const auto found = _record->DailyQuestsNew.find(questId);
    return found == _record->DailyQuestsNew.end() ? nullptr : &found->second;
}

std::vector<PlayerQuestBase*> DailyQuestNewService::GetDailyQuests() {
    std::vector<PlayerQuestBase*> quests;
    for (auto& [id, quest] : _record->DailyQuestsNew)
        if (quest.BaseQuest) quests.push_back(&quest);
    const auto rank = [this](const PlayerQuestBase* quest) {
        if (quest->QuestState == QuestState::done) return 4;
        const QuestDataConfig* row = Table().Find(quest->QuestId);
        return (quest->QuestState == QuestState::done_not_claim ? 0 : 2) + int{row && row->IsQuestAd()};
    };
    std::ranges::sort(quests, {}, [&](const PlayerQuestBase* quest) { return std::pair(rank(quest), quest->QuestId); });
    return quests;
}

std::vector<ResourceItem> DailyQuestNewService::GetRewards(const QuestDataConfig& row, bool onlyShown) {
    std::vector<ResourceItem> rewards;
    if (!row.rewards.empty()) rewards.push_back(row.rewards.front().ToResourceItem());
    // A pass takes experience as long as it can rise, even before the player sees it.
    const auto add = [&](ResourceType kind, bool canRise, FeatureType pass) {
        const RewardDataConfig* line = canRise ? row.FindReward(kind) : nullptr;
        if (line && (!onlyShown || FeatureGate::IsOpen(pass))) rewards.push_back(line->ToResourceItem());
    };
    add(ResourceType::flame_born_pass_exp, Asked().canFlameBornPassLevelUp(), FeatureType::flame_born_pass);
    add(ResourceType::battle_pass_exp, Asked().canBattlePassLevelUp(), FeatureType::battle_pass);
    return rewards;
}

ResultCode DailyQuestNewService::ClaimOneQuest(int questId) {
    PlayerQuestBase* quest = GetPlayerQuest(questId);
    if (!quest) return LogicCode::DAILY_QUEST_NOT_HAVE_DATA;
    if (quest->QuestState != QuestState::done_not_claim) return LogicCode::DAILY_QUEST_NOT_CLAIMABLE;
    quest->QuestState = QuestState::done;
    ++_record->DailyQuestPoint, ++_record->WeeklyQuestPoint;
    if (const QuestDataConfig* row = Table().Find(questId)) GiveRewards(*row);
    Quests().SavePlayerCollection();
    Pub(this, MessageId::on_claim_daily_quest_new, 1);
    PushRedDot();
    return LogicCode::SUCCESS;
}

void DailyQuestNewService::GiveRewards(const QuestDataConfig& row) {
    const auto shown = GetRewards(row, true);
    ResourceService::AddAll(GetRewards(row, false), row.IsQuestAd() ? EarnSource::daily_quest_ad : EarnSource::daily_quest,
        std::to_string(row.id), row.IsQuestAd() ? ResourceFromType::ads : ResourceFromType::normal);
    UIService::ShowRewards(shown);
}

void DailyQuestNewService::ClaimByAd(int questId, std::function<void(ResultCode)> done) {
    const PlayerQuestBase* quest = GetPlayerQuest(questId);
    const QuestDataConfig* row = Table().Find(questId);
    if (!quest || !row || quest->QuestState != QuestState::done_not_claim) return done(ClaimOneQuest(questId));
    const auto watched = [this, row, day = _record->TimeRefreshDailyQuestNew, done = std::move(done)](bool isWatched) {
        if (!isWatched) return;
        if (day == _record->TimeRefreshDailyQuestNew) return done(ClaimOneQuest(row->id));
        GiveRewards(*row);
        ++_record->WeeklyQuestPoint;
        Quests().SavePlayerCollection();
        done(LogicCode::SUCCESS);
    };
    PlayerService::Of<AdsService>().ShowAd(watched, AdPlacementType::daily_quest, "");
}

const std::vector<ProgressionBonusReward>& DailyQuestNewService::Chests(Bar bar) const {
    return bar == Bar::Day ? Table().dailyBonusRewards : Table().weeklyBonusRewards;
}

bool DailyQuestNewService::IsClaimed(Bar bar, int questRequire) const { return std::ranges::count(ClaimedChests(bar), questRequire) > 0; }

bool DailyQuestNewService::CanClaim(Bar bar, int questRequire) const {
    return !IsClaimed(bar, questRequire) && GetPoints(bar) >= questRequire;
}

std::vector<ResourceItem> DailyQuestNewService::ClaimChest(Bar bar, int questRequire) {
    const auto& chests = Chests(bar);
    const auto chest = std::ranges::find(chests, questRequire, &ProgressionBonusReward::questRequire);
    if (chest == chests.end() || !CanClaim(bar, questRequire)) return {};
    ClaimedChests(bar).push_back(questRequire);
    const auto rewards = ResourceService::GetRewardConverted(chest->GetResourceItemRewards());
    ResourceService::AddAll(rewards, EarnSource::daily_quest, std::to_string(questRequire));
    Quests().SavePlayerCollection();
    PushRedDot();
    return rewards;
}

ShowNotificationType DailyQuestNewService::IsHaveClaimableQuest() {
    if (!_record || !FeatureGate::IsOpen(FeatureType::daily_quest)) return ShowNotificationType::none;
    for (const auto& [id, quest] : _record->DailyQuestsNew) {
        const QuestDataConfig* row = quest.QuestState == QuestState::done_not_claim ? Table().Find(id) : nullptr;
        if (row) return row->IsQuestAd() ? ShowNotificationType::ad : ShowNotificationType::dot;
    }
    // Last week's chests get no red dot: they are removed when the page opens, so the player can't claim them any more.
    for (const Bar bar : {Bar::Day, Bar::Week}) {
        if (bar == Bar::Week && TimeService::IsOnNewWeek(_record->TimeRefreshWeeklyQuestNew)) continue;
        for (const auto& chest : Chests(bar))
            if (CanClaim(bar, chest.questRequire)) return ShowNotificationType::dot;
    }
    return ShowNotificationType::none;
}

// Opens a page that has no DirectionType of its own.
static void GotoPage(std::string_view page) {
    if (page == "sheet_character" || page == "sheet_relic")
        return Pub(nullptr, MessageId::go_to_main_menu_sheet,
            GotoMainMenuSheet{SheetType::sheet_hero, static_cast<int>(*engine::EnumValue<SheetType>(page))});
    const auto modal = engine::EnumValue<ModalType>(page);
    if (!modal) return;
    if (auto& chest = PlayerService::Of<IdleRewardService>(); modal == modal_idle_rewards && !chest.IsCanActiveIdleReward()) {
        const int minutes = static_cast<int>(std::ceil(chest.GetTimeUntilReward() / 60));
        return UIService::ShowToastNotification(Localized("chest_is_filling", {minutes}));
    }
    FeatureGate::OpenModal(*modal);
}

bool QuestOpensPage(const QuestDataConfig& row) {
    return row.directionType != DirectionType::none || !QuestHelper::PageOf(row.questData).empty();
}

void QuestGotoFeature(const QuestDataConfig& row) {
    if (row.directionType == DirectionType::none) {
        if (FeatureGate::CheckOpen(row.featureType)) GotoPage(QuestHelper::PageOf(row.questData));
        return;
    }
    int target = -1;
    if (row.directionType == DirectionType::enhance_stat) target = row.questData.targetId;
    if (row.directionType == DirectionType::dungeon) target = QuestHelper::DungeonOf(row.questData.questTarget);
    if (row.directionType == DirectionType::summon) target = QuestHelper::SummonPoolOf(row.questData.questTarget);
    Singleton::Of<DirectionService>().GotoFeature(row.directionType, target);
}
