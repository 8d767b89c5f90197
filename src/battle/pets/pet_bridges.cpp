#include "battle/pets/pet_bridges.h"

#include "battle/character/effect_kinds.h"
#include "battle/manager_mode_base.h"
#include "heroes/pets/pet_service.h"

static PetService& Pets() { return PlayerService::Of<PetService>(); }

// ---------------------------------------------------------------- stats

void PetStatsBridge::Created() {
    CharacterStatsBridge::Created();
    const auto reload = [this](const Message&) {
        if (IsActive()) LoadStatsFromPet();
    };
    Sub(this, MessageId::pet_stat_change, reload);
    Sub(this, MessageId::player_stat_change, reload);
    Sub(this, MessageId::effect_pet_stat_change_active, [this](const Message& message) {
        const auto& change = message.As<EffectPetStatChangeMessage>();
        OnStatChangeEffect(change.isActive, change.effectData);
    });
    Sub(this, MessageId::effect_pet_type_attack_speed_active, [this](const Message& message) {
        const auto& change = message.As<EffectPetTypeAttackSpeedChangeMessage>();
        const std::vector<PetType> types = Pets().GetPetType(CharacterBridge->petId);
        if (std::ranges::find(types, change.PetType) != types.end()) OnStatChangeEffect(change.IsActive, change.EffectData);
    });
}

void PetStatsBridge::InitStats() {
    CharacterStatsBridge::InitStats();
    _activeEffects.clear();
    LoadStatsFromPet();
}

void PetStatsBridge::LoadStatsFromPet() {
    constantStats = Pets().GetPetGameplayStat(CharacterBridge->petId);
    constantStats.ReplaceStat(StatType::health, BigNumber::One());
    RebuildCurrentStats();
    CurrentHealth = PredictHealth = BigNumber::One();
}

void PetStatsBridge::OnStatChangeEffect(bool isActive, const EffectData& effectData) {
    if (!IsActive()) return;
    if (isActive) {
        _activeEffects.push_back(effectData);
        return OnStatEffectBuffAdd(effectData);
    }
    const auto taken = std::ranges::find(_activeEffects, effectData);
    if (taken == _activeEffects.end()) return;
    _activeEffects.erase(taken);
    OnStatEffectBuffRemove(effectData);
}

// ---------------------------------------------------------------- behaviour

static const CharacterBridge* Hero() {
    const ManagerModeBase* mode = ManagerModeBase::instance;
    return mode ? mode->Player.Get() : nullptr;
}

void PetBehaviour::InitData() {
    Enemy = nullptr;
    _inReachSince = GetGame().ScaledNow();
    SetAttackDistance(PetConstant::PET_ATTACK_RANGE);
}

bool PetBehaviour::IsEnemyInReach() const {
    const ::CharacterBridge* hero = Hero();
    return Enemy && (hero ? hero->CharacterBehaviour->CheckIfInRangeAttack(Enemy->Position()) : CheckIfCurrentEnemyInRange());
}

void PetBehaviour::CheckIfCanAttack() {
    if (!IsEnemyInReach()) return OnNoEnemy();
    if (GetGame().ScaledNow() - _inReachSince >= reaction) Attack();
}

void PetBehaviour::OnNoEnemy() {
    _inReachSince = GetGame().ScaledNow();
    CharacterBridge->CharacterStateController->characterActions.attack.value = false;
}

void PetBehaviour::PhysicsStep(float seconds) {
    const ::CharacterBridge* hero = Hero();
    Move(hero);
    if (!hero || !hero->CharacterStatsBridge->IsDead()) return CalculateAction(seconds);
    Enemy = nullptr;
    OnNoEnemy();
}

// Plays the running clip while the hero runs, and else the idle one. The clip of an attack is played to its end first.
void PetBehaviour::Move(const ::CharacterBridge* hero) {
    CharacterSpineBridge& spine = *CharacterBridge->CharacterSpineBridge;
    if (spine.IsPlayingAnimation(spine.attackAnim, CharacterConstant::ANIM_TRACK_INDEX)) return spine.SetTimeScale(1);
    const CharacterState* does = hero ? hero->CharacterStateController->CurrentState() : nullptr;
    const bool runs = does && does->CharacterStateType() == CharacterStateType::Run;
    spine.PlayAnimation(runs ? spine.runAnim : spine.idleAnim, true);
    spine.SetTimeScale(runs ? hero->CharacterStateController->WalkClipSpeed() : 1);
}

// ---------------------------------------------------------------- attack

bool PetRangeAttackState::CheckEnterTransition(CharacterState* fromState) {
    return characterBridge->CharacterStatsBridge->GetCurrentAttackSpeed() > 0 && RangeAttackState::CheckEnterTransition(fromState);
}

void PetRangeAttackState::OnAttackEvent() {
    if (!characterBridge->GetCharacterBehaviour<PetBehaviour>()->IsEnemyInReach()) {
        EndAttack = true;
        return;
    }
    damageTransfer.damageStat = characterBridge->CharacterStatsBridge->GetAttackCalculated(damageTransfer.isCritical);
    damageTransfer.specificTarget = characterBridge->CharacterBehaviour->Enemy;
    RangeAttackState::OnAttackEvent();
}

void PetRangeAttackState::ExitBehaviour(float dt, CharacterState* toState) {
    RangeAttackState::ExitBehaviour(dt, toState);
    if (toState) StartWait();  // `toState` is null when a new life begins, which needs no pause
}
