#include "playerdata/setting_service.h"

#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"

static Sound::SoundManager& GetSoundManager() { return SingleBehaviour::Of<Sound::SoundManager>(SingleBehaviour::Lifetime::EveryScenes); }

SettingService::SettingService() : PlayerServiceOf("player_setting") {}

void SettingService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    ApplySound();
    Pub(this, MessageId::on_change_setting_auto_sleep_mode, IsEnableAutoSleepMode());
}

void SettingService::SwitchMusic(bool on) { GetSoundManager().SetMusicVolume(on ? 1 : 0); }

void SettingService::ApplySound() {
    SwitchMusic(IsEnableBmg());
    GetSoundManager().SetSoundVolume(IsEnableSoundEffect() ? 1 : 0);
}

void SettingService::ChangeBmg(bool value) {
    GetRecord().IsEnableBMG = value;
    SavePlayerCollection();
    ApplySound();
}

void SettingService::ChangeSoundEffect(bool value) {
    GetRecord().IsEnableSoundEffect = value;
    SavePlayerCollection();
    ApplySound();
}

void SettingService::ChangeAutoSleep(bool value) {
    GetRecord().IsEnableAutoSleepMode = value;
    SavePlayerCollection();
    Pub(this, MessageId::on_change_setting_auto_sleep_mode, value);
}
