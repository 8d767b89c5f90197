#pragma once
// The parts of a fighter (character_bridge.h) that are special to pets. Pets don't walk: PetHolder carries them along beside the hero of
// the live mode. They shoot at the nearest foe as long as the hero could reach it, too.
#include "battle/character/attack_states.h"
#include "battle/character/character_behaviour.h"
#include "battle/character/character_stats_bridge.h"

// A pet's stats: a share of the hero's attack, and temporary bonuses of pets. Pets cannot be hurt.
class PetStatsBridge : public CharacterStatsBridge {
public:
    void InitStats() override;
    void LoadStatsFromPet();  // reads the pet's own stats anew; its temporary bonuses stay
    DESCRIBE(PetStatsBridge)

protected:
    void Created() override;

private:
    void OnStatChangeEffect(bool isActive, const EffectData& effectData);  // isActive: the effect begins; false: it has ended
    std::vector<EffectData> _activeEffects;  // temporary bonuses that began in this life: the end of any other is ignored
};

class PetBehaviour : public SeekingBehaviour {
public:
    void InitData() override;
    bool IsEnemyInReach() const;

    Ref<Object> aloft;   // the part of a flying pet that is in the air: all but its shadow
    float reaction = 0;  // seconds until the pet shoots at a foe who has come into reach
    DESCRIBE(PetBehaviour, (aloft, Optional))

protected:
    float SearchInterval() const override { return 0.1f; }
    void CheckIfCanAttack() override;
    void OnNoEnemy() override;
    void PhysicsStep(float seconds) override;

private:
    void Move(const ::CharacterBridge* hero);
    double _inReachSince = 0;  // the game time since which a foe has been in reach
};

class PetSpineBridge : public CharacterSpineBridge {
public:
    DESCRIBE(PetSpineBridge)
};

// Shoots once in each attack. The pause until the next attack begins when the present one is over.
class PetRangeAttackState : public RangeAttackState {
public:
    void ExitBehaviour(float dt, CharacterState* toState) override;
    bool CheckEnterTransition(CharacterState* fromState) override;
    DESCRIBE(PetRangeAttackState)

protected:
    void OnAttackEvent() override;
};
