#pragma once
#include "playerdata/player_service.h"

// What the player has been taught. There are no lessons yet; what he did for the first time is remembered while the game runs.
class TutorialService : public ServedByPlayerService {
public:
    void Initialize() {}
    bool IsFirstTapBossFight() const { return _isFirstTapFightBoss; }
    void SetFirstTapBossFight() { _isFirstTapFightBoss = true; }

private:
    bool _isFirstTapFightBoss = false;
};
