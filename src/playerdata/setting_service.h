#pragma once
#include "playerdata/player_service.h"

struct PlayerSettingCollection : BasePlayerComponent {
    bool IsEnableBMG = true, IsEnableSoundEffect = true, IsEnableAutoSleepMode = true;  // IsEnableBMG: whether music plays
    DESCRIBE(PlayerSettingCollection, (IsEnableBMG, Key("bmg")), (IsEnableSoundEffect, Key("sound_effect")),
        (IsEnableAutoSleepMode, Key("auto_sleep_mode")))
};

// The player's three switches: music, sounds and the automatic sleep mode. A change is saved and takes effect at once.
class SettingService final : public PlayerServiceOf<PlayerSettingCollection> {
public:
    SettingService();
    void Initialize() override { CreateOrLoadPlayerCollection(); }
    void UpdatePlayerCollection() override;  // also applies the switches of the save that was read

    bool IsEnableBmg() { return GetRecord().IsEnableBMG; }  // whether music plays
    bool IsEnableSoundEffect() { return GetRecord().IsEnableSoundEffect; }
    bool IsEnableAutoSleepMode() { return GetRecord().IsEnableAutoSleepMode; }
    void ChangeBmg(bool value);  // switches the music on or off
    void ChangeSoundEffect(bool value);
    void ChangeAutoSleep(bool value);

    void ApplySound();                 // switches music and sounds on or off, as the player has set them
    static void SwitchMusic(bool on);  // without saving: for the time of an ad or of a view that has a sound of its own
};
