#include "campaign/hud/campaign_level_progress_ui.h"

#include "campaign/campaign_service.h"
#include "economy/player_stats_service.h"
#include "economy/stat_calculator.h"
#include "foundation/singleton.h"
#include "uikit/tutorial_hand.h"
#include "uikit/tutorial_service.h"

static double Power() { return PlayerService::Of<PlayerStatsService>().Power.GetValueInDouble(); }

void CampaignLevelProgressUi::Created() {
    bossChallengeBtn->onClick = [this] { OnClickChallengeBoss(); };
    RegisterEvents();
}

void CampaignLevelProgressUi::RegisterEvents() {
    Sub(this, MessageId::campaign_stage_change, [this](const Message&) { OnStageChange(); });
    Sub(this, MessageId::campaign_wave_change, [this](const Message& m) { OnWaveChange(m.As<int>()); });
    Sub(this, MessageId::hero_die, [this](const Message&) { OnHeroDie(); });
    Sub(this, MessageId::campaign_boss_fight_win, [this](const Message&) { RemoveBossFight(); });
    Sub(this, MessageId::boss_instance_id, [this](const Message& m) { OnBossSpawn(m.As<BossInstanceIdMessage>()); });
}

void CampaignLevelProgressUi::Frame(float) {
    if (firstTapBossFightTutorial->IsActive()) firstTapBossFightTutorial->Find("hand")->alpha = TutorialHand::PointedWidget() ? 0 : 1;
}

void CampaignLevelProgressUi::Initialize() {
    OnStageChange();
    LoadStageProgress(CampaignConstant::WAVE_MIN);
}

void CampaignLevelProgressUi::OnStageChange() {
    levelTxt->Set(CampaignHelper::GetLocalizeStage(PlayerService::Of<CampaignService>().GetCurrentStage()));
}

void CampaignLevelProgressUi::LoadStageProgress(int currentWave) {
    const size_t wave = static_cast<size_t>(currentWave - CampaignConstant::WAVE_MIN);
    if (wave < stageFillNumbers.size()) stageProgressFill->amount = stageFillNumbers[wave];
    if (wave < arrowLocalPosX.size()) stageArrow->JumpTo({arrowLocalPosX[wave], stageArrow->Position().y});
}

void CampaignLevelProgressUi::OnWaveChange(int currentWave) {
    const bool boss = currentWave == CampaignConstant::WAVE_BOSS, loop = currentWave == CampaignConstant::WAVE_LOOP;
    if (loop && !bossChallengeBtn->Owner().ActiveSelf()) _powerAtDefeat = Power(), _timeOfDefeat = GetGame().UnscaledNow();
    bossChallengeBtn->Owner().SetActive(loop);
    loopStageIcon->SetActive(loop);
    stageProgressObj->SetActive(!boss && !loop);
    if (boss) return StartCountBossFightTime();
    if (loop) firstTapBossFightTutorial->SetActive(!PlayerService::Of<TutorialService>().IsFirstTapBossFight());
    else LoadStageProgress(currentWave);
    RemoveBossFight();
}

void CampaignLevelProgressUi::RemoveBossFight() {
    bossFightInGameTime->Stop();
    bossFightInGameTime->Owner().SetActive(false);
    bossHealthUI->Stop();
    bossHealthUI->Owner().SetActive(false);
}

void CampaignLevelProgressUi::StartCountBossFightTime() {
    bossFightInGameTime->Owner().SetActive(true);
    bossFightInGameTime->InitData(StatCalculator::CalculateBossTimeBuff(CampaignConstant::BOSS_FIGHT_TIME),
        [] { Pub(nullptr, MessageId::campaign_boss_fight_run_out_of_time); });
}

void CampaignLevelProgressUi::OnClickChallengeBoss() {
    Pub(this, MessageId::campaign_click_fight_boss, true);
    PlayerService::Of<TutorialService>().SetFirstTapBossFight();
}

bool CampaignLevelProgressUi::PointAtBossButton(double growth) {
    // Seconds after a defeat by the boss until the player is sent to the boss again even if his hero is no stronger: the next fight may go better by
    // chance, and upgrades that help against the clock raise the power only a little.
    constexpr double kPatience = 3 * 60;
    const bool mayTry = Power() >= _powerAtDefeat * growth || GetGame().UnscaledNow() >= _timeOfDefeat + kPatience;
    if (!bossChallengeBtn->IsActive() || !mayTry) return false;
    ShowHandBriefly().Forget();
    return true;
}

engine::Task<> CampaignLevelProgressUi::ShowHandBriefly() {
    constexpr double kSeconds = 3;
    _handLife.Restart();
    firstTapBossFightTutorial->SetActive(true);
    co_await engine::Delay(engine::Scaled{kSeconds}, _handLife);
    firstTapBossFightTutorial->SetActive(!PlayerService::Of<TutorialService>().IsFirstTapBossFight());
}

void CampaignLevelProgressUi::OnBossSpawn(const BossInstanceIdMessage& message) {
    if (message.gameplayMode != GameplayMode::campaign) return;  // dungeons show their bosses themselves
    bossHealthUI->Owner().SetActive(true);
    bossHealthUI->InitData(message.bossInstanceId);
}
