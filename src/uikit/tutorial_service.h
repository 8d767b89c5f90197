#pragma once
#include "playerdata/player_service.h"

struct PlayerTutorialCollection : BasePlayerComponent {
    bool IsFirstTapFightBoss = false, IsUsedX2SpeedFree = false;
    DESCRIBE(PlayerTutorialCollection, (IsFirstTapFightBoss, Key("is_first_tap_fight_boss")), (IsUsedX2SpeedFree, Key("is_used_x2_speed_free")))
};

// What the player has been taught, and what he did for the first time. There are no lessons yet.
class TutorialService final : public PlayerServiceOf<PlayerTutorialCollection> {
public:
    TutorialService() : PlayerServiceOf("player_tutorials") {}
    void Initialize() override { CreateOrLoadPlayerCollection(); }
    bool IsFirstTapBossFight() { return GetRecord().IsFirstTapFightBoss; }
    void SetFirstTapBossFight() { Remember(GetRecord().IsFirstTapFightBoss); }
    bool IsUsedX2SpeedFree() { return GetRecord().IsUsedX2SpeedFree; }
    void SetX2SpeedFree() { Remember(GetRecord().IsUsedX2SpeedFree); }

private:
    void Remember(bool& flag) {
        if (!std::exchange(flag, true)) SavePlayerCollection();
    }
};
