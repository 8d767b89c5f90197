#pragma once
#include "battle/enemy/enemy_bridges.h"

// Sent with dungeon_trait_level_change.
struct DungeonTraitBossLevelChangeMessage {
    BigNumber maxHealth, currentHealth;
    int level = 1;
};

// The strongman who cannot be knocked over. His bar is a level: who empties it makes him climb one, and what is left of the blow
// counts on there.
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

// Feels nothing: the number jumps out, and he stands.
class EnemyDamageBridgeDungeonTrait : public EnemyDamageBridge {
public:
    void OnDamageComingPredict(const DamageTransfer&) override {}  // nobody ever gives him up
    DESCRIBE(EnemyDamageBridgeDungeonTrait)

protected:
    void ProcessTakeDamage(const DamageTransfer& damageTransfer) override;
};
