#pragma once
#include "battle/character/character_damage_bridge.h"
#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_states.h"

class PlayerRunState : public MovingState {
public:
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    void ExitBehaviour(float dt, CharacterState* toState) override;
    DESCRIBE(PlayerRunState)

private:
    void SendNotify(bool isMoving);  // publishes player_move
};

// The hero's normal attack: swing after swing, as fast as his attack speed lets the clip run. At the clip's event one, two or three
// bullets fly off, all with the same damage.
class PlayerAttackState : public CharacterState {
public:
    static constexpr float DELTA_X = 0.75f;               // the x distance between two bullets of one shot
    static constexpr float DELTA_Y_DOUBLE_SHOOT = 0.5f;   // how far above and below the muzzle two bullets start
    static constexpr float DELTA_Y_TRIPLE_SHOOT = 0.75f;  // how far above and below the muzzle the second and third of three bullets start

    std::string bulletAttack1;  // the key of its template
    Ref<Object> shootPos;
    std::string startEffect;  // the key of an effect at the muzzle; empty: none
    Ref<Object> startEffectPosition;
    bool showStartEffectOnAttackEvent = true;  // whether startEffect is shown when the shots leave the muzzle
    bool showStartEffectOnSwing = false;       // whether startEffect is shown when a swing begins, too
    DESCRIBE(PlayerAttackState, bulletAttack1, shootPos, startEffect, (startEffectPosition, Optional), showStartEffectOnAttackEvent,
        showStartEffectOnSwing)

    ::CharacterStateType CharacterStateType() const override { return ::CharacterStateType::Attack; }
    void EnterBehaviour(float dt, CharacterState* fromState) override;
    void UpdateBehaviour(float dt) override {}
    void ExitBehaviour(float dt, CharacterState* toState) override;
    void CheckExitTransition() override;
    bool CheckEnterTransition(CharacterState* fromState) override;

private:
    void OnNewAttack();                                                   // begins the next attack and plays its clip
    void HandleAnimationEvent(const engine::PuppetHappening& happening);  // shoots when the attack clip reaches its attack event
    void FireBullet(int numberShoot);                                     // fires this many bullets at once
    void LoadDamage();
    void ShowStartEffect();  // shows startEffect at the muzzle, if there is one

    DamageTransfer _damageTransfer;
    bool EndAttack = false;  // whether the present swing is over
};
