#include "social/quests/quest_views.h"

#include "analytics/analytics.h"
#include "campaign/hero_advice.h"
#include "campaign/hud/campaign_level_progress_ui.h"
#include "campaign/idle/idle_reward_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/sound/audio_utility.h"
#include "shop/summon/gacha_service.h"
#include "uikit/ads_service.h"
#include "uikit/direction_service.h"
#include "uikit/feature_gate.h"
#include "uikit/menu_messages.h"
#include "uikit/notification_service.h"
#include "uikit/tutorial_service.h"

extern const ModalType modal_idle_rewards;

static QuestService& Quests() { return PlayerService::Of<QuestService>(); }
static DailyQuestNewService& DailyQuestService() { return Quests().DailyQuestNewService(); }

// ---------------------------------------------------------------- one row

void QuestItemViewUI::SetData(Data data, MessageId questUpdateMessage) {
    _data = std::move(data);
    _subscription.Unsubscribe();
    _subscription = Sub(this, questUpdateMessage, [this](const Message& m) {
        if (m.As<int>() == _data.questId) ShowData();
    });
    const auto act = [](const std::function<void(int)>& what, int questId) {
        if (what) what(questId);
    };
    _questButton->onClick = _adBtn->onClick = [this, act] { act(_data.claim, _data.questId); };
    if (_directBtn) _directBtn->onClick = [this, act] { act(_data.go, _data.questId); };
    ShowData();
}

void QuestItemViewUI::ShowData() {
    const PlayerQuestBase* quest = _data.quest();
    if (!quest || !quest->BaseQuest) return;
    const bool isDone = quest->QuestState == QuestState::done, isReady = quest->QuestState == QuestState::done_not_claim;
    _holderImage->SetSprite(_holderSprites[isDone ? 2 : isReady ? 1 : 0]);
    _description->Set(quest->BaseQuest->GetDescription(false));
    _processUI->SetData(quest->QuestProgress, quest->BaseQuest->Data().requireNumber, isDone);
    for (size_t i = 0; i < _rewardUIs.size(); ++i) {
        _rewardUIs[i]->Owner().SetActive(i < _data.rewards.size());
        if (i < _data.rewards.size()) _rewardUIs[i]->InitData(_data.rewards[i], true);
    }
    const bool canGo = _directBtn && _data.go;
    _completedObj->SetActive(isDone);
    _questButton->Owner().SetActive(!isDone && !_data.isQuestAd && (isReady || !canGo));
    _adBtn->Owner().SetActive(!isDone && _data.isQuestAd && (isReady || !canGo));
    _questButton->SetInteractable(isReady);
    _adBtn->SetInteractable(isReady);
    if (_directBtn) _directBtn->Owner().SetActive(canGo && !isDone && !isReady);
    if (noti) noti->SetActive(isReady);
}

// ---------------------------------------------------------------- the page of the daily quests

void ModalDailyQuestUI::Created() {
    _items.SetTemplate(*item);
    Sub(this, MessageId::quest_reload, [this](const Message&) { ReloadData(); });
}

Task<> ModalDailyQuestUI::Initialize(Args) {
    OnNewDay();
    return {};
}

void ModalDailyQuestUI::DidPushEnter(Args args) {
    Modal::DidPushEnter(args);
    _scrollRect->SetNormalized({0, 1});
    if (Quests().IsAskingFor(QuestType::complete, QuestTarget::daily_quest)) ShowTutorialClaimQuest();
}

void ModalDailyQuestUI::OnNewDay() {
    Quests().CheckNewDay();
    DailyQuestService().CheckNewWeekRefresh();
    ReloadData();
    const Ref<ModalDailyQuestUI> self = this;
    _timeRemainUI->SetData(TimeService::GetTimeRemainEndOfDay(), [self] {
        if (self) self->OnNewDay();
    });
}

void ModalDailyQuestUI::ReloadData() {
    HideTutorialClaimQuest();
    _items.Clear();
    for (const PlayerQuestBase* quest : DailyQuestService().GetDailyQuests()) {
        const QuestDataConfig* row = DailyQuestService().Table().Find(quest->QuestId);
        if (!row) continue;
        _items.Next().SetData({.questId = row->id,
                                  .quest = [id = row->id] { return DailyQuestService().GetPlayerQuest(id); },
                                  .isQuestAd = row->IsQuestAd(),
                                  .rewards = DailyQuestService().GetRewards(*row, true),
                                  .claim = [this](int id) { Claim(id); },
                                  .go = [this](int id) { GoToQuest(id); }},
            MessageId::on_daily_quest_new_update);
    }
    ShowBar(*dailyBar, DailyQuestNewService::Bar::Day);
    ShowBar(*weeklyBar, DailyQuestNewService::Bar::Week);
}

void ModalDailyQuestUI::ShowBar(BonusBar& bar, DailyQuestNewService::Bar which) {
    std::vector<BonusBar::Mark> marks;
    for (const auto& chest : DailyQuestService().Chests(which))
        marks.push_back({chest.questRequire, DailyQuestService().CanClaim(which, chest.questRequire),
            DailyQuestService().IsClaimed(which, chest.questRequire), chest.GetResourceItemRewards()});
    bar.SetData(DailyQuestService().GetPoints(which), Quest::DailyQuestDataConfig::GetFullBarPoints(DailyQuestService().Chests(which)),
        marks, [this, which](int require) {
            const auto rewards = DailyQuestService().ClaimChest(which, require);
            Sound::PlayUISound(AudioClipName::prize_chest);
            ReloadData();
            if (!rewards.empty()) UIService::ShowRewards(rewards);
        });
}

void ModalDailyQuestUI::Claim(int questId) {
    const auto done = [self = Ref<ModalDailyQuestUI>(this)](ResultCode result) {
        if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
        if (self) self->ReloadData();
    };
    const QuestDataConfig* row = DailyQuestService().Table().Find(questId);
    if (row && row->IsQuestAd()) DailyQuestService().ClaimByAd(questId, done);
    else done(DailyQuestService().ClaimOneQuest(questId));
}

// Closes the sheet, then opens the place where the quest is done; for a quest on the stage closing is enough. If the place is still locked,
// the player is told what opens it, and the sheet stays.
void ModalDailyQuestUI::GoToQuest(int questId) {
    const QuestDataConfig* row = DailyQuestService().Table().Find(questId);
    if (!row || !FeatureGate::CheckOpen(row->featureType)) return;
    const auto closeAndGo = [](QuestDataConfig quest) -> Task<> {
        co_await UIService::CloseModalAsync();
        QuestGotoFeature(quest);
    };
    closeAndGo(*row).Forget();
}

void ModalDailyQuestUI::ShowTutorialClaimQuest() {
    for (const auto& row : _items)
        if (row->_questButton->Owner().IsActive() && row->_questButton->IsInteractable())
            return tutorialHand->PointAt(row->_questButton->Owner(), TutorialHandDirection::left_up);
}

// ---------------------------------------------------------------- the slip with the main quest

void MainQuestUIManager::Created() {
    _claimBtn->onClick = [this] { OnClick(); };
    Sub(this, MessageId::quest_reload, [this](const Message&) { ShowData(), CheckShowHand(); });
    Sub(
        this, MessageId::on_main_quest_update, [this](const Message&) { ShowData(), CheckShowHand(); }, MessagePriority::HIGHEST);
    Sub(this, MessageId::campaign_fight_boss, [this](const Message&) { HideForBoss().Forget(); });
}

Task<> MainQuestUIManager::HideForBoss() {
    _hideLife.Restart();
    slip->Owner().SetActive(false);
    co_await engine::Delay(engine::Scaled{bossSeconds}, _hideLife);
    slip->Owner().SetActive(true);
}

void MainQuestUIManager::Enabled() {
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateInGameTime(this);
    ShowData();
    CheckShowHand();
}

void MainQuestUIManager::Disabled() {
    SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateInGameTime(this);
    HideTutorialClaimMainQuest();
}

void MainQuestUIManager::ShowData() {
    const bool isAllDone = Quests().IsCompletedAllMainQuest();
    const PlayerQuestBase& quest = Quests().GetCurrentMainQuest();
    const bool isReady = !isAllDone && Quests().IsCurrentMainQuestClaimable();
    const auto reward = isAllDone ? std::nullopt : Quests().GetCurrentMainQuestReward();
    _questId->Owner().SetActive(!isAllDone);
    _questId->Set(std::to_string(quest.QuestId));
    _questDescription->Set(isAllDone         ? LocalizeService::GetLocalizedString("cleared_all_quests")
                           : quest.BaseQuest ? quest.BaseQuest->GetDescription(true)
                                             : "");
    _claimBtn->interactable = !isAllDone;
    _noti->SetActive(isReady);
    _claimBg->SetSprite(isReady ? _imageDone : _imageNotDone);
    itemReward->Owner().SetActive(reward.has_value());
    if (reward) itemReward->InitData(*reward);
    if (!isReady) prize->Stop();
    else if (!prize->IsPlaying()) prize->Play("beckon", true);
    if (_shownQuest && _shownQuest != quest.QuestId) slip->Play("slip_in");
    _shownQuest = quest.QuestId;
}

// Opens the page of something that the player has left unused, if there is any: an idle reward that has grown for hours, a skill or pet for an empty
// socket, copies for another level, or better gear.
static bool OpenPageWithUnusedItemOrReward() {
    auto& chest = PlayerService::Of<IdleRewardService>();
    if (chest.IsCanActiveIdleReward() && chest.CanHaveExtraRewards()) {
        FeatureGate::OpenModal(modal_idle_rewards);
        return true;
    }
    const auto isWaiting = [](NotificationType place) {
        return Singleton::Of<NotificationService>().CheckCanShowNotification(place) == ShowNotificationType::dot;
    };
    for (const auto& [place, page] :
        {std::pair(NotificationType::skill, DirectionType::skill), {NotificationType::pet, DirectionType::pet}})
        if (isWaiting(place)) {
            Singleton::Of<DirectionService>().GotoFeature(page, 0);
            return true;
        }
    if (!isWaiting(NotificationType::weapon) && !isWaiting(NotificationType::armor)) return false;
    Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_hero, static_cast<int>(SheetType::sheet_hero_infor)});
    return true;
}

// For quests that are done on the stage: leads to the first thing that helps there. That is the button that calls the boss, if the hero has
// grown since the boss beat him or that was some minutes ago; something that lies unused; a summons that the player can pay; or the stat whose
// next level helps most. A player who can't pay for that level yet is not sent back to the boss: the fight takes half a minute and brings no gold.
static void PointAtWhatHelpsOnStage() {
    constexpr double kStronger = 1.15;
    auto* stage = engine::Game::Current().Interface().GetBelow<CampaignLevelProgressUi>(false);
    if (stage && stage->PointAtBossButton(kStronger)) return;
    if (OpenPageWithUnusedItemOrReward()) return;
    auto& directions = Singleton::Of<DirectionService>();
    if (FeatureGate::IsOpen(FeatureType::shop) && PlayerService::Of<GachaService>().CanGachaNormal())
        return directions.GotoFeature(DirectionType::summon, -1);
    const EnhanceStatType card = HeroAdvice::GetMostHelpfulUpgrade();
    directions.GotoFeature(DirectionType::enhance_stat, static_cast<int>(card));
}

void MainQuestUIManager::OnClick() {
    const int id = Quests().GetCurrentMainQuest().QuestId;
    if (id == 1 && !Quests().IsTrackingClickQuest()) {
        Quests().SetTrackingClickQuest();
        Analytics::Log("click_quest_1");
    }
    if (Quests().IsCurrentMainQuestClaimable()) {
        ShowStamp().Forget();
        HideTutorialClaimMainQuest();  // the next quest may have nothing to claim
        return Quests().ClaimMainQuest();
    }
    const QuestDataConfig* row = Quests().GetMainQuestDataConfig(id);
    if (row && QuestOpensPage(*row)) return QuestGotoFeature(*row);
    PointAtWhatHelpsOnStage();
}

Task<> MainQuestUIManager::ShowStamp() {
    Sound::PlayUISound(AudioClipName::stamp);
    stamp->SetActive(false);
    stamp->SetActive(true);  // its clip runs whenever it appears
    _stampLife.Restart();
    co_await engine::Delay(engine::Unscaled{kStampTime}, _stampLife);
    stamp->SetActive(false);
}

// ---------------------------------------------------------------- the hand for players who hesitate

// Whether the hand helps with this quest: only with the early ones that a newcomer may not know how to do.
static bool DoesTutorialHandHelpWith(const PlayerQuestBase& quest) {
    if (quest.QuestId >= 50 || !quest.BaseQuest || quest.QuestState == QuestState::done) return false;
    const QuestData& data = quest.BaseQuest->Data();
    return data.questType == QuestType::summon || data.questType == QuestType::summon_event ||
           (data.questTarget >= QuestTarget::dungeon_gem && data.questTarget <= QuestTarget::dungeon_ring) ||
           (data.questType == QuestType::enhance && data.questTarget == QuestTarget::stat);
}

// Whether a lesson is using the hand, or has taken it away only until the player can pay. The lesson about claiming quests uses it only
// once the quest can be claimed.
static bool IsLessonUsingHand() {
    const auto& lessons = PlayerService::Of<TutorialService>();
    return lessons.IsTeaching(TutorialType::enhance_stat) ||
           (lessons.IsTeaching(TutorialType::claim_main_quest) && Quests().IsCurrentMainQuestClaimable());
}

void MainQuestUIManager::CheckShowHand() {
    const PlayerQuestBase& quest = Quests().GetCurrentMainQuest();
    if (!DoesTutorialHandHelpWith(quest)) return void(_needDirection = false);
    const bool isReady = quest.QuestState == QuestState::done_not_claim;
    if (isReady) ShowHandBriefly().Forget();
    if (isReady || !_needDirection) _directionTimer = TIME_DIRECTION_WAIT;
    _needDirection = true;
}

void MainQuestUIManager::UpdateInGameTime(float dt) {
    if (!_needDirection) return;
    if (_directionTimer > 0) return void(_directionTimer -= dt);
    _directionTimer = TIME_DIRECTION_WAIT;
    if (!tutorialHand->Owner().IsActive() && Quests().GetCurrentMainQuest().QuestState != QuestState::done) ShowHandBriefly().Forget();
}

void MainQuestUIManager::ShowTutorialClaimMainQuest() { tutorialHand->PointAt(_claimBtn->Owner(), TutorialHandDirection::left_up); }

Task<> MainQuestUIManager::ShowHandBriefly() {
    if (!IsActive() || TutorialHand::PointedWidget() || IsLessonUsingHand()) co_return;
    ShowTutorialClaimMainQuest();
    _handLife.Restart();
    co_await engine::Delay(engine::Scaled{kHandTime}, _handLife);
    HideTutorialClaimMainQuest();
}
