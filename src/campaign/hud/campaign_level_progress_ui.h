#pragma once
#include "campaign/campaign_messages.h"
#include "campaign/hud/boss_widgets.h"

// Shows the campaign's progress: the stage's name with its waves, the boss with the time left and his health or, after a defeat by the boss,
// the button that starts the boss fight again.
class CampaignLevelProgressUi : public engine::Component {
public:
    void Initialize();
    void OnStageChange();
    void LoadStageProgress(int currentWave);  // moves the bar and its arrow to this wave of the stage
    void OnWaveChange(int currentWave);
    void RemoveBossFight();          // hides the boss's health and the clock of the fight
    void StartCountBossFightTime();  // shows the clock of the fight and starts it
    void StopCountBossFightTime() { bossFightInGameTime->Stop(); }
    void OnHeroDie() { StopCountBossFightTime(); }
    void OnClickChallengeBoss();
    // Shows for a moment a hand at the button that starts the boss fight. False: no boss is waiting, or the hero has lost to him a short time
    // ago and is not yet `growth` times as strong as then.
    bool PointAtBossButton(double growth);
    void OnBossSpawn(const BossInstanceIdMessage& message);

    Ref<engine::Text> levelTxt;
    Ref<Object> loopStageIcon;  // shown during the endless waves after a defeat by the boss
    Ref<engine::Button> bossChallengeBtn;
    Ref<Object> firstTapBossFightTutorial;  // a hand at bossChallengeBtn; invisible while a lesson's hand is shown
    Ref<Object> stageProgressObj;
    Ref<engine::Image> stageProgressFill;
    Ref<Object> stageArrow;  // marks the present wave on the bar
    Ref<UIBossHealth> bossHealthUI;
    Ref<UIInGameTimeCount> bossFightInGameTime;
    std::vector<float> stageFillNumbers, arrowLocalPosX;  // for waves 1 to 4: how full the bar is, and where its arrow stands
    DESCRIBE(CampaignLevelProgressUi, levelTxt, loopStageIcon, bossChallengeBtn, firstTapBossFightTutorial, stageProgressObj,
        stageProgressFill, stageArrow, bossHealthUI, bossFightInGameTime, stageFillNumbers, arrowLocalPosX)

protected:
    void Created() override;
    void Frame(float seconds) override;

private:
    void RegisterEvents();
    engine::Task<> ShowHandBriefly();  // points at bossChallengeBtn for three seconds, or on and on if the player has never tapped it
    engine::Life _handLife{this};      // ends a running ShowHandBriefly() when the hand is shown anew
    double _powerAtDefeat = 0, _timeOfDefeat = 0;  // the hero's power when the boss beat him, and when that was
};
