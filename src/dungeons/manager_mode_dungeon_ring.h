#pragma once
#include "dungeons/manager_mode_dungeon.h"

class ScreenDungeonRing;

// The Ring Maker's Tower: a floor is a fight of one wave, on the stage behind the chosen door. Between two floors the stage shows the
// workshop in the tower.
class ManagerModeDungeonRing : public ManagerModeDungeon {
public:
    void OnOpenMode() override;
    void InitData(ScreenDungeonRing& screenDungeonRing);  // begins the fight of a floor
    void StopBattle();     // takes the hero off the stage and freezes the foes, when the run through the floors has ended
    Ref<Object> workshop;  // the ring maker's, shown between two floors
    DESCRIBE(ManagerModeDungeonRing, workshop)

protected:
    void Created() override;
    void ReportResult(BattleEndResultEnum result, bool runOutOfTime) override;  // to the analytics

private:
    void ReturnToTower();  // after a won fight: shows the workshop, without the hero
    Vec2 _workshopAt;      // where `workshop` is shown, relative to the camera
};
