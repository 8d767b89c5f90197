#include "campaign/manager_mode_campaign.h"

#include "analytics/trackers.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/game_play_helper.h"
#include "campaign/campaign_messages.h"
#include "campaign/campaign_service.h"
#include "economy/resource_tracker.h"
#include "economy/stat_calculator.h"
#include "engine/templates.h"
#include "engine/tween.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/time_update_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"

using namespace Gameplay::Campaign;
using namespace CampaignConstant;

namespace {

constexpr float FARTHEST_X = 3000;  // beyond it the hero is put back to the start before the next wave

CampaignService& Service() { return PlayerService::Of<CampaignService>(); }
int HeroId() { return PlayerService::Of<HeroService>().GetHeroUsing(); }
template <class Table>
const Table& Load() {
    return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Table>();
}
const CampaignConfigData& Config() { return Load<CampaignConfigData>(); }
bool IsPastTables(int stage) { return stage > Config().LastStage(); }

}  // namespace

// ---------------------------------------------------------------- opening and closing

void ManagerModeCampaign::Created() {
    ManagerModeBase::Created();
    Sub(
        this, MessageId::hero_change, [this](const Message&) { OnHeroChange(); }, MessagePriority::MEDIUM);
    Sub(this, MessageId::campaign_click_fight_boss, [this](const Message&) { OnClickFightBoss(); });
    Sub(this, MessageId::campaign_boss_fight_run_out_of_time, [this](const Message&) { OnFightBossOutOfTime(); });
    Sub(this, MessageId::effect_passive_changed, [this](const Message&) { LoadGoldEarnPassiveBuff(); });
}

void ManagerModeCampaign::OnOpenMode() {
    ManagerModeBase::OnOpenMode();
    LoadBackground(Service().GetCurrentStage());
    LoadGoldEarnPassiveBuff();
    SpawnHero();
    CalculateCampaignMode();
    FinishOpeningMode();
}

// Opens the mode at the start of the game. The work is spread over some frames.
engine::Task<> ManagerModeCampaign::OnOpenModeAsync() {
    ManagerModeBase::OnOpenMode();
    LoadBackground(Service().GetCurrentStage());
    co_await engine::NextFrame(*this);
    LoadGoldEarnPassiveBuff();
    SpawnHero();
    co_await engine::NextFrame(*this);
    CalculateCampaignMode();
    FinishOpeningMode();
}

void ManagerModeCampaign::FinishOpeningMode() {
    if (Object* clouds = GetGame().GetTemplates().Make("cloud_transition", &GetGame().Interface()))
        _cloudTransitionEffect = clouds->Get<CloudTransitionEffect>();
    if (Service().CurrentWave != WAVE_BOSS) PlayBGM();
    _timeShowLosePopup = Config().TimeDelayShowLoseTip();  // so that the first defeat already shows the card with advice
}

void ManagerModeCampaign::OnCloseMode() {
    PushTrackingIdleEarn();
    ManagerModeBase::OnCloseMode();
    if (_cloudTransitionEffect) _cloudTransitionEffect->Owner().Destroy();
    if (std::exchange(_isShowActivityBossFight, false)) Pub(this, MessageId::campaign_cancel_fight_boss, false);
}

void ManagerModeCampaign::LoadBackground(int stageId) {
    if (backgroundLoader) backgroundLoader->LoadBackground(Config().GetScenery(stageId));
}

void ManagerModeCampaign::LoadGoldEarnPassiveBuff() { _goldEarnBuffValue = StatCalculator::CalculateCampaignGoldEarn(); }

void ManagerModeCampaign::PlayBGM() {
    SingleBehaviour::Of<Sound::SoundManager>().PlayMusic(AudioUtility::GetAudioClip(AudioClipName::bgm_normal_stage));
}

void ManagerModeCampaign::RefreshHero() {
    if (!Player) return;
    TeleportHero(playerSpawnPosition);
    Player->ReloadData();
}

// Goes on with the wave at which the player left the campaign. If that was the last one, the boss comes next.
void ManagerModeCampaign::CalculateCampaignMode() {
    int& wave = Service().CurrentWave;
    if (wave >= WAVE_MAX) wave = WAVE_BOSS;
    NotifyChangeWave();
    if (wave == WAVE_BOSS) FightBoss().Forget();
    else CalculateToSpawnEnemy().Forget();
    if (wave != WAVE_MIN) Service().ContinueOldTracking(HeroId());
}

// ---------------------------------------------------------------- the foes and gold of a stage

int ManagerModeCampaign::GetNumberEnemy(int stage) const {
    return IsPastTables(stage) ? Config().TotalEnemyNumber() : Load<CampaignSpawnLevelConfig>().GetTotalEnemyNumber(stage);
}

BigNumber ManagerModeCampaign::GetGoldDrop(int stage) const {
    return IsPastTables(stage) ? Config().GetGoldDrop(stage) : Load<CampaignGoldDropConfig>().GetEnemyGoldDrop(stage);
}

CampaignSpawnMessage ManagerModeCampaign::GetEnemySpawnData(int stage) const {
    CampaignSpawnMessage wave =
        IsPastTables(stage) ? Config().GetEnemySpawnData(stage) : Load<CampaignSpawnLevelConfig>().GetEnemySpawnMessage(stage);
    wave.SetEnemies(Config().GetSpawnConfigData(stage).enemies);
    return wave;
}

CampaignSpawnMessage ManagerModeCampaign::GetBossSpawnData(int stage) const {
    CampaignSpawnMessage boss =
        IsPastTables(stage) ? Config().GetBossSpawnData(stage) : Load<CampaignSpawnLevelConfig>().GetBossSpawnMessage(stage);
    boss.SetEnemies({Config().GetSpawnConfigData(stage).bossType});
    boss.enemyNumber = 1;
    return boss;
}

void ManagerModeCampaign::SetGoldDropValue() {
    const int stage = Service().GetCurrentStage();
    _currentEnemyGoldDrop = GetGoldDrop(stage);
    _currentBossGoldDrop = _currentEnemyGoldDrop * GetNumberEnemy(stage);
}

// ---------------------------------------------------------------- waves and bosses

void ManagerModeCampaign::EndSkillsAndCooldowns() {
    Pub(this, MessageId::skill_remove_all_active_object);
    Pub(this, MessageId::skill_refresh_cool_down_new_mode);
}

void ManagerModeCampaign::NotifyChangeWave() {
    const int wave = Service().CurrentWave;
    BeginAttempt();
    _boss = nullptr;
    Pub(this, MessageId::campaign_wave_change, wave);
    PushTrackingIdleEarn();
    _isTrackingIdleEarn = wave == WAVE_LOOP;
    _timerUpdateTrackingIdleEarn = 0;
    if (wave == WAVE_MIN || wave == WAVE_BOSS) EndSkillsAndCooldowns();
    if (wave == WAVE_MIN) Service().StartNewTracking(HeroId());
}

engine::Task<> ManagerModeCampaign::CalculateToSpawnEnemy() {
    SetGoldDropValue();
    const CampaignSpawnMessage wave = GetEnemySpawnData(Service().GetCurrentStage());
    float wait = 1.5f;
    if (Player && Player->Position().x >= FARTHEST_X) {  // puts the hero back to the start while clouds cover the view
        const double began = GetGame().ScaledNow();
        co_await CoverViewWithClouds();
        wait -= static_cast<float>(GetGame().ScaledNow() - began);
        TeleportHero(playerSpawnPosition);
    }
    co_await DelayTime(wait);
    for (int i = 0; i < wave.enemyNumber; ++i) {
        const EnemyType kind = wave.GetEnemy();
        SpawnFoe({kind, wave.healthStat, wave.attackStat},
            Player->Position() + Vec2{spawnEnemyDistance + static_cast<float>(i), GetGame().GetRandom().Range(-1.5f, 1.5f)});
    }
}

engine::Task<> ManagerModeCampaign::FightBoss() {
    SetGoldDropValue();
    _isShowActivityBossFight = true;
    const CampaignSpawnMessage boss = GetBossSpawnData(Service().GetCurrentStage());
    Pub(this, MessageId::campaign_fight_boss, FightBossMessage{HeroId(), boss.GetEnemy()});
    PlayBossMusic();
    co_await DelayTime(2);
    _isShowActivityBossFight = false;
    _boss = SpawnFoe({boss.GetEnemy(), boss.healthStat, boss.attackStat, true}, PlaceOfFoes());
    if (_boss) Pub(this, MessageId::boss_instance_id, BossInstanceIdMessage{GameplayMode::campaign, _boss->InstanceId()});
}

void ManagerModeCampaign::ReportResult(BattleEndResultEnum result, bool runOutOfTime) {
    const bool hasBoss = Service().CurrentWave == WAVE_BOSS && _boss;
    const float bossHealth = result == BattleEndResultEnum::win ? 0 : hasBoss ? _boss->CharacterStatsBridge->GetCurrentHealthPercent() : 1;
    Service().PushTracking(result, bossHealth, runOutOfTime);
}

// ---------------------------------------------------------------- deaths

void ManagerModeCampaign::OnFoeDied(CharacterBridge* foe) {
    if (foe) {
        const BigNumber gold = (Service().CurrentWave == WAVE_BOSS ? _currentBossGoldDrop : _currentEnemyGoldDrop) * _goldEarnBuffValue;
        Pub(this, MessageId::campaign_gold_drop, GoldDropMessage{gold, foe->HitPosition()});
        if (Service().CurrentWave == WAVE_LOOP) _idleGoldEarn = _idleGoldEarn + gold;
        else Service().UpdateTrackingGoldEarn(gold);
    }
    Pub(this, MessageId::enemy_campaign_die);
}

engine::Task<> ManagerModeCampaign::OnAllEnemyDead() {
    if (IsFightDecided()) co_return;  // the hero died together with the last foe
    int& wave = Service().CurrentWave;
    Pub(this, MessageId::campaign_wave_win);
    if (wave == WAVE_BOSS) co_return co_await OnStageWon();
    if (wave == WAVE_LOOP) {
        Pub(this, MessageId::campaign_wave_change, wave);
    } else if (++wave > WAVE_MAX) {
        wave = WAVE_BOSS;
        co_await DelayTime(1);
        NotifyChangeWave();
        RefreshHero();
        FightBoss().Forget();
        co_return;
    } else {
        NotifyChangeWave();
    }
    CalculateToSpawnEnemy().Forget();
    PlayerPassStage();
}

engine::Task<> ManagerModeCampaign::OnStageWon() {
    EndAttempt(BattleEndResultEnum::win);
    UIService::OpenWinCampaignActivity().Forget();
    Service().OnStageClear();
    Service().CurrentWave = WAVE_MIN;
    Pub(this, MessageId::campaign_boss_fight_win);
    PlayBGM();
    co_await DelayTime(2);
    co_await CoverViewWithClouds();
    LoadBackground(Service().GetCurrentStage());
    NotifyChangeWave();
    RefreshHero();
    CalculateToSpawnEnemy().Forget();
    PlayerPassStage();
}

engine::Task<> ManagerModeCampaign::OnPlayerDead(bool runOutOfTime) {
    if (!EndAttempt(BattleEndResultEnum::lose, runOutOfTime)) co_return;
    Service().HasRunOutOfTime = runOutOfTime;
    const bool showTip = _timeShowLosePopup >= Config().TimeDelayShowLoseTip();
    UIService::OpenLoseCampaignActivity(showTip).Forget();
    if (showTip) _timeShowLosePopup = 0;
    SetImmortalAllEnemies();
    StopAllEnemies();

    const bool isBoss = Service().CurrentWave == WAVE_BOSS;
    if (!isBoss) Service().OnStageLose();
    Service().CurrentWave = isBoss ? WAVE_LOOP : WAVE_MIN;

    co_await DelayTime(2);
    co_await CoverViewWithClouds();
    if (isBoss) {
        PlayBGM();
        EndSkillsAndCooldowns();
    } else {
        LoadBackground(Service().GetCurrentStage());  // the stage before may have another background
    }
    NotifyChangeWave();
    ClearAllEnemies();
    if (Player) Player->DeSpawnCharacter();
    SpawnHero();
    co_await CalculateToSpawnEnemy();
    Pub(this, MessageId::hero_respawn);
}

// Sends the clouds across the view. They cover it when the returned wait is over: then the scene can change unseen.
engine::TimeWait ManagerModeCampaign::CoverViewWithClouds() {
    if (!_cloudTransitionEffect) return DelayTime(0);
    _cloudTransitionEffect->Transition();
    return DelayTime(0.25f * _cloudTransitionEffect->transitionTime);
}

// ---------------------------------------------------------------- boss fights on demand, and changes of the hero

void ManagerModeCampaign::OnFightBossOutOfTime() {
    if (Service().CurrentWave == WAVE_BOSS) OnPlayerDead(true).Forget();
}

void ManagerModeCampaign::OnClickFightBoss() {
    if (Service().CurrentWave != WAVE_LOOP || IsFightDecided()) return;
    ClearAllEnemies();
    RefreshHero();
    Service().CurrentWave = WAVE_BOSS;
    NotifyChangeWave();
    FightBoss().Forget();  // its DelayTime cancels the wait for the next wave
    Service().StartNewTracking(HeroId());
    FirebaseButtonClickTracker::LogBattle(Service().GetCurrentStage());
}

void ManagerModeCampaign::OnHeroChange() {
    if (!Player) return;
    const Vec2 position = Player->Position();
    const float health = Player->CharacterStatsBridge->GetCurrentHealthPercent();
    Player->DeSpawnCharacter();
    SpawnHero();
    TeleportHero(position);
    Player->CharacterStatsBridge->ChangeHealthByPercent(health);
    Service().OnChangeHeroToTracking(HeroId());
}

// ---------------------------------------------------------------- reports

void ManagerModeCampaign::UpdateRealTime(float dt) {
    _timeShowLosePopup += dt;
    ManagerModeBase::UpdateRealTime(dt);
    if (!_isTrackingIdleEarn) return;
    _timerUpdateTrackingIdleEarn += dt;
    if (_timerUpdateTrackingIdleEarn <= IDLE_EARN_TRACKING_UPDATE) return;
    _timerUpdateTrackingIdleEarn = 0;
    PushTrackingIdleEarn();
}

void ManagerModeCampaign::PushTrackingIdleEarn() {
    const ResourceItem gold(MoneyType::gold, std::exchange(_idleGoldEarn, {}));
    if (gold.ResourceBigNumber.IsGreaterThanZero())
        FirebaseResourceTracker::LogEarnResource({&gold, 1}, EarnSource::campaign_idle, std::to_string(Service().GetCurrentStage()));
}

// ---------------------------------------------------------------- the clouds

void CloudTransitionEffect::Started() {
    if (cloudLeft) _cloudLeftOriginPos = cloudLeft->Position();
    if (cloudRight) _cloudRightOriginPos = cloudRight->Position();
}

void CloudTransitionEffect::Transition() {
    if (cloudLeft) Send(*cloudLeft, _cloudLeftOriginPos, moveDistance, _left);
    if (cloudRight) Send(*cloudRight, _cloudRightOriginPos, -moveDistance, _right);
}

void CloudTransitionEffect::Send(Object& cloud, Vec2 origin, float to, engine::Tween& tween) {
    tween.Stop();
    cloud.JumpTo(origin);
    tween = engine::MoveTo(cloud, {to * Object::kUnit, origin.y}, engine::Unscaled{transitionTime}, {.ease = engine::EaseType::Linear});
    tween.Then([&cloud, origin] { cloud.JumpTo(origin); });
}
