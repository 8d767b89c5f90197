#pragma once
// The parts of a fighter (character_bridge.h) that are special to foes.
#include "battle/character/character_behaviour.h"
#include "battle/character/character_damage_bridge.h"
#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_stats_bridge.h"

// Lets a foe walk to the hero, and attack once the hero is within the attack distance.
class EnemyBehaviour : public CharacterBehaviour {
public:
    bool IsBoss = false;  // has to be set before ReloadData
    void InitData() override;
    DESCRIBE(EnemyBehaviour)

protected:
    void Created() override;
    void Frame(float seconds) override;

private:
    void FindPlayer();                    // makes the hero of the running game mode this foe's target
    size_t PlaceInCrowd() const;          // the foe's place in the list of living foes, from 0
    Vec2 DrawnOffset() const;             // where the foe's figure should be drawn, seen from the foe's place
    void JumpToPlaceInCrowd();            // puts the foe there at once, without a movement
    void StepForwardInCrowd();            // moves the foe up when one in front of it has died
    void Cheer();                         // makes the foe hop for joy, because the hero has died
    engine::Tween _crowdMoveTween, _hop;  // _crowdMoveTween: started by StepForwardInCrowd()
    // Seen from the foe's place: where its ContactArea lies in the template, and where its figure is drawn now.
    Vec2 _contactOffset, _drawnOffset;
    float _row = 0;            // how far above the hero's line the foe walks, in units; negative: below it
    bool _facesRight = false;  // true once the foe has turned round to follow a hero who has passed it
};

// Takes a foe's stats from the table of foes. A mode replaces health and attack with InitStatCustom.
class EnemyStatsBridge : public CharacterStatsBridge {
public:
    int Level = 1;
    void InitStats() override;
    void InitStatCustom(const Stats& statReplace);  // as InitStats, but with the stats in statReplace instead of the table's
    void ReloadStatWithEffects();
    DESCRIBE(EnemyStatsBridge)

protected:
    void Created() override;
    Stats BaseOfCurrentStats() const override;
};

// Adds the player's bonus against bosses, or that against other foes, to the damage of a hit. The callbacks get the raised damage.
class EnemyDamageBridge : public CharacterDamageBridge {
public:
    bool TakeDamage(const DamageTransfer& damageTransfer) override;
    DESCRIBE(EnemyDamageBridge)

protected:
    void TriggerEventOnTakeDamageAction(const DamageTransfer& damageTransfer) override;
};

class EnemySpineBridge : public CharacterSpineBridge {
public:
    DESCRIBE(EnemySpineBridge)
};
