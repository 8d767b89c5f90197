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
    Ref<Object> workshop;  // what stands in the tower itself
    DESCRIBE(ManagerModeDungeonRing, workshop)

protected:
    void Created() override;
    void WriteDown(BattleEndResultEnum result, bool runOutOfTime) override;

private:
    void ReturnToTower();
    Vec2 _workshopAt;  // as seen from where the eye rests
};
