#pragma once
// What a fighter does, one state at a time. His CharacterBehaviour sets in `characterActions` what he should do. In each physics step the
// present state names the states that may follow. A fighter's template has his states as objects below him:
//
//   <has.CharacterStateController initialState="idle"/>
//   <IdleState name="idle"/> <EnemyRunState/> <EnemyMeleeAttackState/> <DieState/> <FreezeState/>
#include "battle/character/character_bridge.h"
#include "battle/character/custom_utilities.h"
#include "economy/effect_data.h"

ENUM(CharacterStateType, Attack, Die, Hurt, Idle, Run, Freeze)

// Something that the fighter should do or not, such as attack, and for how long that has been so.
struct BoolAction {
    bool value = false;
    bool Started = false, Canceled = false;                 // `value` became true or false since the last Reset
    float StartedElapsedTime = 0, CanceledElapsedTime = 0;  // seconds since Started, or Canceled, was last true
    float ActiveTime = 0, InactiveTime = 0;                 // for how many seconds `value` has now been true, or false
    float LastActiveTime = 0, LastInactiveTime = 0;         // for how many seconds `value` was true, or false, before it last changed

    void Update(float dt);  // brings the times, Started and Canceled in line with `value`; dt: seconds since the last Update
    void Reset() { value = Started = Canceled = false; }

private:
    // What `value`, Started and Canceled were at the last Update.
    bool previousValue = false, previousStarted = false, previousCanceled = false;
};

// A direction in which the fighter should act, such as walk; zero when he should not.
struct Vector2Action {
    Vec2 value;
    bool Detected() const { return value.Dot(value) >= 1e-10f; }  // whether there is any movement
};

// What a fighter should do next. His present state reads this and decides which state follows.
struct CharacterActions {
    BoolAction attack, freeze;  // commands: true while the fighter should attack, or stand frozen
    Vector2Action movement;     // the direction in which the fighter should walk; zero: he should not
    void Reset() {
        attack.Reset();
        freeze.Reset();
        movement.value = {};
    }
};

class CharacterState : public engine::Component {
public:
    virtual ::CharacterStateType CharacterStateType() const = 0;
    virtual void SetCharacterBridge(::CharacterBridge* bridge);
    virtual void EnterBehaviour(float dt, CharacterState* fromState) {}
    virtual void PreUpdateBehaviour(float dt) {}  // runs right before UpdateBehaviour
    virtual void UpdateBehaviour(float dt) = 0;
    virtual void PostUpdateBehaviour(float dt) {}                     // runs right after UpdateBehaviour
    virtual void ExitBehaviour(float dt, CharacterState* toState) {}  // called when the fighter leaves this state for `toState`
    virtual void CheckExitTransition();                               // queues the states that may follow, Freeze before all others
    virtual bool CheckEnterTransition(CharacterState* fromState) { return true; }

protected:
    ::CharacterBridge* characterBridge = nullptr;
    CharacterStateController* characterStateController = nullptr;
};

class CharacterStateController : public engine::Component {
public:
    static constexpr float MOVE_PASS_STAGE_MULTIPLIER = 2.0f;  // how many times faster the hero walks from one wave to the next

    CharacterActions characterActions;  // what the fighter should do next
    Ref<CharacterState> initialState;
    DESCRIBE(CharacterStateController, initialState)

    void SetCharacterBridge(::CharacterBridge* bridge);
    void InitData();
    bool EnqueueTransition(CharacterStateType stateType);  // asks for this state in the next step; false: the fighter has no such state
    CharacterState* GetState(CharacterStateType type) const { return states[static_cast<size_t>(type)]; }
    CharacterState* CurrentState() const { return currentState; }
    CharacterState* PreviousState() const { return previousState; }

    void ReloadMoveSpeed(bool passStage);
    void OnMoveSpeedEffectAdd(CalculationType calculationType, float value);
    void OnMoveSpeedEffectRemove(CalculationType calculationType, float value);
    // How fast the fighter walks: in units a second, or if he has a Body, in fiftieths of a unit a second.
    float MoveSpeed = 0;
    // How fast the walking clip has to play: 1 at the fighter's usual speed.
    float WalkClipSpeed() const { return _usualSpeed > 0 ? std::clamp(MoveSpeed / _usualSpeed, 0.3f, 2.5f) : 1; }

    EventCallbacks<CharacterState*, CharacterState*> OnStateChange, OnAfterStageChange;  // called with the old state and the new one

protected:
    void Created() override;
    void Enabled() override;
    void PhysicsStep(float seconds) override;

private:
    void RegisterStates();
    void RefreshMoveSpeed();                          // sets MoveSpeed without the temporary bonuses
    void LoadSpeedWithEffectBuff();                   // applies the temporary bonuses to MoveSpeed
    static bool IsSwitchedOn(CharacterState* state);  // false for null, and for a state that is disabled in the fighter's template

    ::CharacterBridge* characterBridge = nullptr;
    std::array<CharacterState*, 6> states{};
    CharacterState *currentState = nullptr, *previousState = nullptr;
    std::vector<CharacterState*> transitionsQueue;  // asked for since the last step; the first of them that can begin does so
    EffectSums speedEffectBuff;                     // the temporary bonuses to MoveSpeed
    float _usualSpeed = 0;                          // MoveSpeed without any bonuses
};
