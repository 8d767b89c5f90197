#pragma once
#include "battle/manager_mode_base.h"
#include "campaign/campaign_config_data.h"

class CloudTransitionEffect;

// The game's main loop: four waves, then the boss against the clock, then the next stage. After a defeat by a wave the hero goes back a stage.
// After a defeat by the boss he stays and fights wave after wave until the player challenges the boss again.
//
// Its steps overlap and share one delay (DelayTime), in which a new wait cancels the one before. So whatever has been decided (wave, stage,
// gold) has to be stored before a wait; after it comes only what the player sees.
class ManagerModeCampaign : public ManagerModeBase {
public:
    DESCRIBE(ManagerModeCampaign)

    void OnOpenMode() override;
    engine::Task<> OnOpenModeAsync() override;
    void OnCloseMode() override;
    void UpdateRealTime(float dt) override;

protected:
    void Created() override;
    void OnHeroDied() override { OnPlayerDead(false).Forget(); }
    void OnFoeDied(CharacterBridge* foe) override;
    void OnAllFoesDied() override { OnAllEnemyDead().Forget(); }
    void ReportResult(BattleEndResultEnum result, bool runOutOfTime) override;

private:
    // ---- opening
    void LoadBackground(int stageId);
    void LoadGoldEarnPassiveBuff();  // reads by what factor the player's lasting bonuses raise the gold from foes
    void RefreshHero();              // puts the hero back to the start of the stage, with full health
    void CalculateCampaignMode();    // begins the present wave or the boss fight
    void FinishOpeningMode();        // the last part of OnOpenMode: makes the clouds for changes of scene, and starts the music
    void PlayBGM();

    // ---- the foes and gold of a stage
    int GetNumberEnemy(int stage) const;  // how many foes each wave of the stage has
    BigNumber GetGoldDrop(int stage) const;
    CampaignSpawnMessage GetEnemySpawnData(int stage) const;
    CampaignSpawnMessage GetBossSpawnData(int stage) const;
    void SetGoldDropValue();  // works out the gold that a foe and the boss of this stage leave

    // ---- the fight
    void NotifyChangeWave();  // begins the wave that is now the current one, and publishes its number
    void EndSkillsAndCooldowns();
    engine::Task<> CalculateToSpawnEnemy();  // spawns the foes of the next wave after a pause
    engine::Task<> FightBoss();              // announces the boss and spawns it; the task ends when the fight begins
    engine::TimeWait CoverViewWithClouds();

    engine::Task<> OnAllEnemyDead();
    engine::Task<> OnStageWon();
    engine::Task<> OnPlayerDead(bool runOutOfTime);
    void OnClickFightBoss();
    void OnFightBossOutOfTime();
    void OnHeroChange();

    // ---- gold of the endless waves (WAVE_LOOP), reported as one sum every two minutes
    void PushTrackingIdleEarn();  // reports _idleGoldEarn to analytics

    Ref<CloudTransitionEffect> _cloudTransitionEffect;
    Ref<CharacterBridge> _boss;
    // _idleGoldEarn: the gold from endless waves that has not been reported to analytics yet
    BigNumber _currentEnemyGoldDrop, _currentBossGoldDrop, _idleGoldEarn;
    float _goldEarnBuffValue = 1;                                    // by how much the player's bonuses multiply the gold of foes
    float _timeShowLosePopup = 0, _timerUpdateTrackingIdleEarn = 0;  // seconds since the last card with advice, and since the last report
    // Whether a boss is being announced, and whether the waves are endless, so that their gold is reported.
    bool _isShowActivityBossFight = false, _isTrackingIdleEarn = false;
};

// Two clouds that cross the view; while they cover it, the scene changes.
class CloudTransitionEffect : public engine::Component {
public:
    Ref<Object> cloudLeft, cloudRight;
    float transitionTime = 1.5f;
    float moveDistance = 50;  // in units of the world
    DESCRIBE(CloudTransitionEffect, cloudLeft, cloudRight, transitionTime, moveDistance)
    void Transition();

protected:
    void Started() override;

private:
    void Send(Object& cloud, Vec2 origin, float to, engine::Tween& tween);
    Vec2 _cloudLeftOriginPos, _cloudRightOriginPos;
    engine::Tween _left, _right;  // the movements of the two clouds
};
