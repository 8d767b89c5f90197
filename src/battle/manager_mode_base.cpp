#include "battle/manager_mode_base.h"

#include "battle/enemy/enemy_bridges.h"
#include "battle/game_play_helper.h"
#include "battle/hero/player_behaviour.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"

namespace {
// What LiveManagerPointer points to: the manager of the live mode, or of the one that closed last.
struct LiveManager {
    Ref<ManagerModeBase> manager;
};
}  // namespace

ManagerModeBase* ManagerModeBase::LiveManagerPointer::Get() const { return Singleton::Of<LiveManager>().manager; }

void ManagerModeBase::Created() {
    Singleton::Of<LiveManager>().manager = this;
    Sub(this, MessageId::character_die, [this](const Message& m) { OnCharacterDie(m.As<int32_t>()); });
}

void ManagerModeBase::OnOpenMode() {
    _delay.End();
    _isOpen = true;
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

engine::Task<> ManagerModeBase::OnOpenModeAsync() {
    ManagerModeBase::OnOpenMode();
    co_return;
}

void ManagerModeBase::OnCloseMode() {
    _delay.End();
    _isOpen = false;
    SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateRealTime(this);
    EndAttempt(BattleEndResultEnum::other);
    CloseScreen();
    if (Player) Player->DeSpawnCharacter();
    ClearAllEnemies();
    Pub(this, MessageId::de_spawn_all_character);
}

bool ManagerModeBase::EndAttempt(BattleEndResultEnum result, bool runOutOfTime) {
    if (std::exchange(_isFightDecided, true)) return false;
    ReportResult(result, runOutOfTime);
    if (result == BattleEndResultEnum::lose)
        SingleBehaviour::Of<Sound::SoundManager>().PlaySound(AudioUtility::GetAudioClip(AudioClipName::defeat));
    return true;
}

// ---------------------------------------------------------------- the hero

void ManagerModeBase::SpawnHero() {
    const int chosen = PlayerService::Of<HeroService>().GetHeroUsing();
    if (!SpawnHero(chosen) && !SpawnHero(HeroConstant::HERO_DEFAULT))  // the save of a newer game may name a hero who is unknown here
        throw std::runtime_error("hero " + std::to_string(chosen) + " cannot come on");
}

bool ManagerModeBase::SpawnHero(int heroId) {
    Player = GamePlayHelper::SpawnPlayer(playerSpawnPosition, heroId);
    if (!Player) return false;
    Player->ReloadData();
    if (auto* camera = engine::Camera::Of(GetGame())) {
        camera->ClearTargets();
        camera->Follow(Player->Owner(), {1, 0});
        camera->JumpToTargets();
    }
    return true;
}

// Moves the hero and the camera to the position at once.
void ManagerModeBase::TeleportHero(Vec2 position) {
    Player->Owner().JumpTo(position);
    if (auto* camera = engine::Camera::Of(GetGame())) camera->JumpToTargets();
}

void ManagerModeBase::PlayerPassStage() {
    if (!Player) return;
    Player->ReloadMoveSpeed(true);
    if (auto* mind = Player->GetCharacterBehaviour<PlayerBehaviour>()) mind->InWave = false;
    GamePlayHelper::SpawnSpeedEffect(Player->Position());
}

// ---------------------------------------------------------------- foes

CharacterBridge* ManagerModeBase::SpawnFoe(const Foe& foe, Vec2 position) {
    CharacterBridge* enemy = GamePlayHelper::SpawnEnemy(position, foe.kind);
    if (!enemy) return nullptr;
    aliveEnemies[enemy->InstanceId()] = enemy;
    enemy->GetCharacterBehaviour<EnemyBehaviour>()->IsBoss = foe.isBoss;
    enemy->ReloadData();
    Stats own;
    own.ReplaceStat(StatType::health, foe.health);
    own.ReplaceStat(StatType::attack, foe.attack);
    enemy->GetCharacterStatsBridge<EnemyStatsBridge>()->InitStatCustom(own);
    return enemy;
}

void ManagerModeBase::OnCharacterDie(int instanceId) {
    if (Player && Player->InstanceId() == instanceId) return OnHeroDied();
    const Ref<CharacterBridge>* known = aliveEnemies.Find(instanceId);
    if (!known) return;  // a pet, or a fighter of another mode
    const Ref<CharacterBridge> foe = *known;
    aliveEnemies.Remove(instanceId);
    OnFoeDied(foe);
    if (aliveEnemies.empty()) OnAllFoesDied();
}

// Puts foes who have fallen far behind the hero in front of him again, so that the wave comes to an end.
void ManagerModeBase::BringBackFoesLeftBehind() {
    if (!Player) return;
    for (const auto& [id, foe] : aliveEnemies)
        if (foe && foe->Position().x < Player->Position().x - spawnEnemyDistance) foe->Owner().JumpTo(PlaceOfFoes());
}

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

engine::Task<> ManagerModeBase::OpenScreen(ScreenType screenType) {
    const Ref<ManagerModeBase> self = this;
    const std::string key(engine::EnumName(screenType));
    auto* screens = ScreenContainer::Find(UiConstant::Screens);
    while (screens && screens->IsInTransition()) co_await engine::NextFrame(*this);  // the screen of the mode before has to close first
    co_await UIService::OpenScreenAsync(key, false);
    if (self && self->_isOpen) {
        self->_screen = key;
        co_return;
    }
    co_await UIService::CloseScreenAsync(false);
    throw engine::Cancelled();
}

void ManagerModeBase::CloseScreen() {
    if (!std::exchange(_screen, {}).empty()) UIService::CloseScreenAsync(false).Forget();
}

void ManagerModeBase::ShowToastDefeated() { UIService::ShowToastNotification(LocalizeService::GetLocalizedString("defeated_by_enemy")); }
void ManagerModeBase::ShowToastTimeOut() { UIService::ShowToastNotification(LocalizeService::GetLocalizedString("time_out")); }
void ManagerModeBase::ShowWinActivity() { UIService::OpenActivity(ActivityType::activity_campaign_win); }
void ManagerModeBase::PlayBossMusic() {
    SingleBehaviour::Of<Sound::SoundManager>().PlayMusic(AudioUtility::GetAudioClip(AudioClipName::bgm_boss_stage));
}
