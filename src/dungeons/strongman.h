#pragma once
#include "battle/enemy/enemy_bridges.h"

// Sent with dungeon_trait_level_change.
struct DungeonTraitBossLevelChangeMessage {
    BigNumber maxHealth, currentHealth;
    int level = 1;
};

// The strongman of the trait dungeon, who cannot be knocked over. Each time his health bar is empty he rises by a level and has a full bar
// again, from which the rest of the blow is taken.
class EnemyBehaviourDungeonTrait : public EnemyBehaviour {
public:
    void InitData() override;
    void CalculateDamage(BigNumber amount);
    int CurrentLevel() const { return _level; }
    DESCRIBE(EnemyBehaviourDungeonTrait)

protected:
    void Enabled() override;
    void Disabled() override;

private:
    void ReloadStat();
    void ShowBar();
    int _level = 1;
    BigNumber _health, _bar;  // left of this level, and all of it
};

// Only shows the number of a hit. His health is kept by EnemyBehaviourDungeonTrait.
class EnemyDamageBridgeDungeonTrait : public EnemyDamageBridge {
public:
    void OnDamageComingPredict(const DamageTransfer&) override {}  // never predicted dead, so that everybody goes on shooting at him
    DESCRIBE(EnemyDamageBridgeDungeonTrait)

protected:
    void ProcessTakeDamage(const DamageTransfer& damageTransfer) override;
};
