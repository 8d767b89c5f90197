#pragma once
#include "dungeons/manager_mode_dungeon.h"

class ScreenDungeonRing;

// The Ring Maker's Tower: a floor is a fight of one wave, on the stage behind the chosen door. Between two floors one stands in the
// tower.
class ManagerModeDungeonRing : public ManagerModeDungeon {
public:
    void OnOpenMode() override;
    void InitData(ScreenDungeonRing& screenDungeonRing);  // a floor begins
    void StopBattle();
    DESCRIBE(ManagerModeDungeonRing)

protected:
    void WriteDown(BattleEndResultEnum result, bool runOutOfTime) override;
};
