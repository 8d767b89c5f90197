#pragma once

// What the player has been taught. There are no lessons yet; what he did for the first time is remembered while the game runs.
class TutorialService {
public:
    bool IsFirstTapBossFight() const { return _isFirstTapFightBoss; }
    void SetFirstTapBossFight() { _isFirstTapFightBoss = true; }

private:
    bool _isFirstTapFightBoss = false;
};
