#pragma once
#include "dungeons/fight_plan.h"

// A fight for a prize: the hero comes on, then wave after wave, until all have fallen, he has, or the time is over. Then it is back to
// the campaign, and a win pays.
class ManagerModeDungeon : public ManagerModeBase {
public:
    void OnOpenMode() override;
    void OnCloseMode() override;
    const FightPlan& Plan() const { return _plan; }
    int WavesWon() const { return _wavesWon; }
    int Reached() const { return _plan.reached ? _plan.reached(_wavesWon) : _wavesWon; }
    DESCRIBE(ManagerModeDungeon)

protected:
    void Start(FightPlan plan);  // begins at once; the hero has to be on the stage
    static void OpenCurtain();   // shows the stage that has been set up behind it
    void HeroFell() override { End(BattleEndResultEnum::lose).Forget(); }
    void AllFoesFell() override { WinWave().Forget(); }
    void WriteDown(BattleEndResultEnum result, bool runOutOfTime) override;

private:
    void Prepare(FightPlan plan);
    void Begin();
    engine::Task<> SendWave();
    engine::Task<> WinWave();
    engine::Task<> End(BattleEndResultEnum result, bool runOutOfTime = false);
    FightPlan _plan;
    int _wavesWon = 0;
    BattleEndMemo _memo;
    ISubscription _runOutOfTime, _raceWon;
};
