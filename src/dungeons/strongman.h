#pragma once
#include "battle/enemy/enemy_bridges.h"

// The strongman's new level and his health at it. Published as dungeon_trait_level_change when he appears and whenever he rises by a level.
struct DungeonTraitBossLevelChangeMessage {
    BigNumber maxHealth, currentHealth;
    int level = 1;
};

// The strongman, the boss of the trait dungeon, who cannot be killed. Each time his health is used up he rises by a level and has full health
// again. The rest of the hit is taken from the new health.
class EnemyBehaviourDungeonTrait : public EnemyBehaviour {
public:
    void InitData() override;
    void CalculateDamage(BigNumber amount);  // takes a hit from the health, and raises the level each time the health is used up
    int CurrentLevel() const { return _level; }
    DESCRIBE(EnemyBehaviourDungeonTrait)

protected:
    void Enabled() override;
    void Disabled() override;

private:
    void ReloadStat();     // sets the stats for the level that the strongman has reached
    void PublishHealth();  // tells the health bar how much is left
    int _level = 1;
    BigNumber _health, _fullHealth;  // the health left on this level, and the full health
};

// Shows the damage number of a hit on the strongman. EnemyBehaviourDungeonTrait keeps his health.
class EnemyDamageBridgeDungeonTrait : public EnemyDamageBridge {
public:
    // Predicts no death while shots are still flying, so that nobody stops shooting at the strongman.
    void OnDamageComingPredict(const DamageTransfer&) override {}
    DESCRIBE(EnemyDamageBridgeDungeonTrait)

protected:
    void ProcessTakeDamage(const DamageTransfer& damageTransfer) override;
};
