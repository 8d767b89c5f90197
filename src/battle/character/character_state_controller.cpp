#include "battle/character/character_state_controller.h"

#include "battle/enemy/enemy_base_stat_data.h"
#include "economy/hero_config_data.h"
#include "economy/stat_calculator.h"

void BoolAction::Update(float dt) {
    Started |= value && !previousValue;
    Canceled |= previousValue && !value;
    StartedElapsedTime = Started ? 0 : StartedElapsedTime + dt;
    CanceledElapsedTime = Canceled ? 0 : CanceledElapsedTime + dt;
    if (Started && !previousStarted) {
        LastInactiveTime = InactiveTime;
        LastActiveTime = 0;
    }
    if (Canceled && !previousCanceled) {
        LastActiveTime = ActiveTime;
        LastInactiveTime = 0;
    }
    ActiveTime = value ? ActiveTime + dt : 0;
    InactiveTime = value ? 0 : InactiveTime + dt;
    previousValue = value;
    previousStarted = Started;
    previousCanceled = Canceled;
}

void CharacterState::SetCharacterBridge(::CharacterBridge* bridge) {
    characterBridge = bridge;
    characterStateController = bridge->CharacterStateController;
}

void CharacterState::CheckExitTransition() {
    if (characterStateController->characterActions.freeze.value) characterStateController->EnqueueTransition(CharacterStateType::Freeze);
}

// ---------------------------------------------------------------- changing the state

void CharacterStateController::SetCharacterBridge(::CharacterBridge* bridge) {
    characterBridge = bridge;
    ReloadMoveSpeed(false);
}

void CharacterStateController::Created() {
    transitionsQueue.reserve(8);
    RegisterStates();
    InitData();
    Sub(this, MessageId::effect_passive_changed, [this](const Message&) { ReloadMoveSpeed(false); });
}

void CharacterStateController::Enabled() { characterActions.Reset(); }

// Whether a state is switched on. Fighters are created inactive, so only the state's own object counts, not those above it.
bool CharacterStateController::IsSwitchedOn(CharacterState* state) { return state && state->IsOn() && state->Owner().ActiveSelf(); }

void CharacterStateController::RegisterStates() {
    std::vector<CharacterState*> found;
    Owner().GetAllBelow(found);
    for (CharacterState* state : found) {
        CharacterState*& slot = states[static_cast<size_t>(state->CharacterStateType())];
        if (!slot && IsSwitchedOn(state)) slot = state;
    }
    for (CharacterState* state : states)
        if (state) state->SetCharacterBridge(characterBridge);
}

void CharacterStateController::InitData() {
    const auto leave = [this] {
        if (!IsSwitchedOn(currentState)) currentState = nullptr;
        else currentState->ExitBehaviour(0, nullptr);
    };
    leave();
    currentState = initialState;
    leave();
    if (currentState) currentState->EnterBehaviour(0, currentState);
    characterActions.Reset();
    ReloadMoveSpeed(false);
}

bool CharacterStateController::EnqueueTransition(CharacterStateType stateType) {
    CharacterState* state = GetState(stateType);
    if (state) transitionsQueue.push_back(state);
    return state != nullptr;
}

void CharacterStateController::PhysicsStep(float seconds) {
    characterActions.attack.Update(seconds);
    characterActions.freeze.Update(seconds);
    if (!IsSwitchedOn(currentState)) return;

    currentState->CheckExitTransition();
    CharacterState* next = nullptr;
    for (CharacterState* candidate : transitionsQueue) {
        if (!IsSwitchedOn(candidate) || !candidate->CheckEnterTransition(currentState)) continue;
        next = candidate;
        break;
    }
    transitionsQueue.clear();
    if (next) {
        previousState = currentState;
        OnStateChange(previousState, next);
        currentState = next;
        previousState->ExitBehaviour(seconds, currentState);
        currentState->EnterBehaviour(seconds, previousState);
        OnAfterStageChange(previousState, currentState);
    }
    // Entering a state may have ended this life.
    if (!currentState || !IsActive()) return;
    currentState->PreUpdateBehaviour(seconds);
    currentState->UpdateBehaviour(seconds);
    currentState->PostUpdateBehaviour(seconds);
}

// ---------------------------------------------------------------- speed

void CharacterStateController::ReloadMoveSpeed(bool passStage) {
    RefreshMoveSpeed();
    LoadSpeedWithEffectBuff();
    if (passStage) MoveSpeed *= MOVE_PASS_STAGE_MULTIPLIER;
}

void CharacterStateController::RefreshMoveSpeed() {
    switch (characterBridge->characterType) {
        case CharacterType::Enemy:
            _usualSpeed = Enemy::EnemyBaseStatData::Load().GetEnemyBaseStats(characterBridge->enemyType).moveSpeed;
            MoveSpeed = StatCalculator::CalculateEnemyMoveSpeed(_usualSpeed);
            break;
        case CharacterType::Player:
            _usualSpeed = Player::HeroConfigData::Load().heroStatConstantCsv.moveSpeed;
            MoveSpeed = StatCalculator::CalculatePlayerMoveSpeed(_usualSpeed);
            break;
        case CharacterType::Pet: break;  // pets don't walk, see PetHolder
    }
}

void CharacterStateController::LoadSpeedWithEffectBuff() { MoveSpeed = EffectHelper::CalculateEffectValue(MoveSpeed, speedEffectBuff); }

void CharacterStateController::OnMoveSpeedEffectAdd(CalculationType calculationType, float value) {
    speedEffectBuff.Add(calculationType, value);
    ReloadMoveSpeed(false);
}

void CharacterStateController::OnMoveSpeedEffectRemove(CalculationType calculationType, float value) {
    speedEffectBuff.Remove(calculationType, value);
    ReloadMoveSpeed(false);
}
