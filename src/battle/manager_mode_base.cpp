#include "battle/manager_mode_base.h"

#include "battle/game_play_helper.h"
#include "battle/hero/player_behaviour.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/ui/ui_service.h"

namespace {
struct LiveManager { Ref<ManagerModeBase> manager; };
}  // namespace

ManagerModeBase* ManagerModeBase::Live::Get() const { return Singleton::Of<LiveManager>().manager; }

void ManagerModeBase::Created() { Singleton::Of<LiveManager>().manager = this; }

void ManagerModeBase::OnOpenMode() { _delay.End(); }
engine::Task<> ManagerModeBase::OnOpenModeAsync() { _delay.End(); co_return; }
void ManagerModeBase::OnCloseMode() { _delay.End(); }

void ManagerModeBase::PlayerPassStage() {
    if (!Player) return;
    Player->ReloadMoveSpeed(true);
    if (auto* mind = Player->GetCharacterBehaviour<PlayerBehaviour>()) mind->InWave = false;
    GamePlayHelper::SpawnSpeedEffect(Player->Position());
}

// ---------------------------------------------------------------- foes

void ManagerModeBase::ClearAllEnemies() {
    for (auto& [id, enemy] : std::exchange(aliveEnemies, {}))
        if (enemy) enemy->DeSpawnCharacter();
}

void ManagerModeBase::StopAllEnemies() {
    for (auto& [id, enemy] : aliveEnemies)
        if (enemy) enemy->StopAction();
}

void ManagerModeBase::SetImmortalAllEnemies() {
    for (auto& [id, enemy] : aliveEnemies)
        if (enemy) enemy->SetImmortal(true);
}

// ---------------------------------------------------------------- what the player sees and hears

engine::Task<> ManagerModeBase::OpenScreen(ScreenType screenType) { return UIService::OpenScreenAsync(std::string(engine::EnumName(screenType)), false); }
void ManagerModeBase::CloseScreen() { UIService::CloseScreenAsync(false).Forget(); }
void ManagerModeBase::ShowToastDefeated() { UIService::ShowToastNotification(LocalizeService::GetLocalizedString("defeated_by_enemy")); }
void ManagerModeBase::ShowToastTimeOut() { UIService::ShowToastNotification(LocalizeService::GetLocalizedString("time_out")); }
void ManagerModeBase::ShowWinActivity() { UIService::OpenActivity(ActivityType::activity_campaign_win); }
void ManagerModeBase::PlayBossMusic() { SingleBehaviour::Of<Sound::SoundManager>().PlayMusic(AudioUtility::GetAudioClip(AudioClipName::bgm_boss_stage)); }
