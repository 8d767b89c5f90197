#pragma once
// What makes a fighter a pet. Pets don't walk: whoever brings them carries them along beside the hero of the live mode, whom they
// always ask anew. They shoot at the nearest foe as long as the hero could reach it, too.
#include "battle/character/attack_states.h"
#include "battle/character/character_behaviour.h"
#include "battle/character/character_stats_bridge.h"

// A share of the hero's attack, and whatever spurs pets on for a while. Nobody can hurt them.
class PetStatsBridge : public CharacterStatsBridge {
public:
    void InitStats() override;
    void LoadStatsFromPet();  // what runs goes on
    DESCRIBE(PetStatsBridge)

protected:
    void Created() override;

private:
    void OnStatChangeEffect(bool isActive, const EffectData& effectData);
    std::vector<EffectData> _taken;  // bonuses that began in this life: only these may end
};

class PetBehaviour : public SeekingBehaviour {
public:
    void InitData() override;
    bool IsEnemyInReach() const;

    Ref<Object> aloft;   // what of a flyer is in the air; all but its shadow
    float reaction = 0;  // seconds until it shoots at who has come into reach
    DESCRIBE(PetBehaviour, (aloft, Optional))

protected:
    float SearchInterval() const override { return 0.1f; }
    void CheckIfCanAttack() override;
    void OnNobodyThere() override;
    void PhysicsStep(float seconds) override;

private:
    void Move(const ::CharacterBridge* hero);
    double _inReachSince = 0;
};

class PetSpineBridge : public CharacterSpineBridge {
public:
    DESCRIBE(PetSpineBridge)
};

// One shot a stroke. The pause begins when the stroke is over.
class PetRangeAttackState : public RangeAttackState {
public:
    void ExitBehaviour(float dt, CharacterState* toState) override;
    bool CheckEnterTransition(CharacterState* fromState) override;
    DESCRIBE(PetRangeAttackState)

protected:
    void OnAttackEvent() override;
};
