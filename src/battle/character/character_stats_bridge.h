#pragma once
#include "battle/character/character_bridge.h"
#include "economy/effect_data.h"

// One fighter's stats: the constant ones, the current ones with all temporary bonuses, and his health. A shot lowers his predicted health as
// soon as it is fired, so that others look for another target if it will kill him.
class CharacterStatsBridge : public engine::Component {
public:
    const Stats& CurrentStats() const { return currentStats; }
    const BigNumber& GetCurrentHealth() const { return CurrentHealth; }
    const BigNumber& GetPredictHealth() const { return PredictHealth; }  // the health left once all shots in flight have hit
    bool IsDead() const { return !CurrentHealth.IsGreaterThanZero(); }
    bool IsPredictDead() const;  // whether the shots in flight are enough to kill the fighter

    virtual void InitStats();           // called when a new life begins
    virtual void NotifyCharacterDie();  // ends all effects on the fighter, and publishes his death

    BigNumber GetCurrentAttack() const { return currentStats.GetStat(StatType::attack); }
    BigNumber GetAttackCalculated(bool& isCritical) const;      // for skills and pets; critical by the player's chance
    BigNumber GetHeroAttackCalculated(bool& isCritical) const;  // for the hero's normal attacks; critical by the player's chance
    float GetCurrentAttackSpeed() const { return currentStats.GetAttackSpeed(); }
    int GetMultiShoot() const;              // how many shots at once: 1, 2 or 3
    float GetCurrentHealthPercent() const;  // 0 to 1 in steps of 0.01; at least 0.01 while alive

    // Heals the fighter (isAdd) or takes health away, and shows the damage as a number. isAside: the damage was done by a pet or a skill.
    void ChangeHealth(bool isAdd, const BigNumber& healthChange, bool isCritical, bool isAside = false);
    void ChangePredictHealth(bool isAdd, const BigNumber& healthChange);  // changes the health left once all shots in flight have hit
    void RegenHealthByPercent(float regenPercent);                        // heals by this share of the full health: 0.1 is 10 %
    void ChangeHealthByPercent(float percent);                            // sets the health to this share of the full health: 1 is full
    void NotifyCharacterHealthBar();                                      // publishes the present health, for the health bars

    // Adds a temporary bonus to a stat, or takes it away again. Health keeps its percentage of the full health.
    void OnStatEffectBuffAdd(const EffectData& effectData);
    void OnStatEffectBuffRemove(const EffectData& effectData);

    ::CharacterBridge* CharacterBridge = nullptr;
    DESCRIBE(CharacterStatsBridge)

protected:
    void Created() override;
    // The stats to which temporary bonuses are applied: the constant ones. For foes they include the player's lasting effects on all foes.
    virtual Stats BaseOfCurrentStats() const { return constantStats; }
    void RebuildCurrentStats();                  // leaves health as it is
    void RefreshCurrentStats();                  // health keeps its percentage of the full health
    bool RollCritical(BigNumber& attack) const;  // decides by chance whether the hit is critical, and raises `attack` if it is

    Stats constantStats, currentStats;  // constantStats: without the temporary bonuses
    // PredictHealth: the health that will be left when the shots in flight have hit.
    BigNumber CurrentHealth = BigNumber::One(), PredictHealth = BigNumber::One();
    std::array<EffectSums, STAT_TYPE_COUNT> statChangeBuffTaking;  // the temporary bonuses that run now, for each stat

private:
    bool MayShotsStillArrive() const;  // whether a shot at this fighter may still be in the air
    double _lastShotAt = 0;            // when somebody last shot at this fighter, in seconds of game time
};
