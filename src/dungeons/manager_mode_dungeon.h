#pragma once
#include "dungeons/fight_plan.h"

// Runs a fight for a prize: wave after wave, until all foes are dead, the hero is dead or the time is over. Then the campaign opens again, and a
// win is paid.
class ManagerModeDungeon : public ManagerModeBase {
public:
    void OnOpenMode() override;
    void OnCloseMode() override;
    const FightPlan& Plan() const { return _plan; }
    int WavesWon() const { return _wavesWon; }
    int GetReachedLevel() const { return _plan.reached ? _plan.reached(_wavesWon) : _wavesWon; }
    DESCRIBE(ManagerModeDungeon)

protected:
    void Start(FightPlan plan);  // begins at once; the hero has to be on the stage
    static void OpenCurtain();   // opens the curtain that hides the stage while the mode is being set up
    void OnHeroDied() override { End(BattleEndResultEnum::lose).Forget(); }
    void OnAllFoesDied() override { OnWaveWon().Forget(); }
    void ReportResult(BattleEndResultEnum result, bool runOutOfTime) override;

private:
    void Prepare(FightPlan plan);  // takes over the plan and listens for what ends the fight; BeginFight starts it
    void BeginFight();
    engine::Task<> SendWave();
    engine::Task<> OnWaveWon();
    engine::Task<> End(BattleEndResultEnum result, bool runOutOfTime = false);
    FightPlan _plan;
    int _wavesWon = 0;
    BattleEndMemo _memo;  // what is reported to analytics when the fight ends
    ISubscription _timeOutSubscription, _winSubscription;
};
