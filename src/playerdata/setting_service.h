#pragma once
#include "playerdata/player_service.h"

struct PlayerSettingCollection : BasePlayerComponent {
    bool IsEnableBMG = true, IsEnableSoundEffect = true, IsEnableAutoSleepMode = true;
    DESCRIBE(PlayerSettingCollection, (IsEnableBMG, Key("bmg")), (IsEnableSoundEffect, Key("sound_effect")),
        (IsEnableAutoSleepMode, Key("auto_sleep_mode")))
};

// The player's three switches: music, sounds and falling asleep by itself. Each is saved and counts at once.
class SettingService final : public PlayerServiceOf<PlayerSettingCollection> {
public:
    SettingService();
    void Initialize() override { CreateOrLoadPlayerCollection(); }
    void UpdatePlayerCollection() override;

    bool IsEnableBmg() { return GetRecord().IsEnableBMG; }
    bool IsEnableSoundEffect() { return GetRecord().IsEnableSoundEffect; }
    bool IsEnableAutoSleepMode() { return GetRecord().IsEnableAutoSleepMode; }
    void ChangeBmg(bool value);
    void ChangeSoundEffect(bool value);
    void ChangeAutoSleep(bool value);

    void ApplySound();                 // switches both as the player has chosen: at the start, and after another copy was chosen
    static void SwitchMusic(bool on);  // for a while, by a view that has music of its own
};
