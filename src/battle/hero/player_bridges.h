#pragma once
// The parts of a fighter (character_bridge.h) that are special to the hero.
#include "battle/character/character_damage_bridge.h"
#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_stats_bridge.h"

struct EffectHeroDodgeMessage;
struct PlayerStatEnhanceMessage;

// The hero's stats: those of the player, kept up to date. Health regenerates every second.
class PlayerStatsBridge : public CharacterStatsBridge {
public:
    Ref<Object> enhanceEffect;  // shown when the player has bought a level of a stat
    void InitStats() override;
    void NotifyCharacterDie() override;
    void LoadStatsFromPlayer();  // copies the player's stats, and gives the hero full health
    void OnPlayerStatChange();
    void OnStatEnhanceSuccess(const PlayerStatEnhanceMessage& message);
    DESCRIBE(PlayerStatsBridge, (enhanceEffect, Optional))

protected:
    void Created() override;
    void Disabled() override;

private:
    engine::Task<> AutoRegenHealthPlayer();
    engine::Life _regenHealth{this};  // ends, and with it the regeneration, when the hero dies or leaves the stage
};

// Lets the hero dodge some hits.
class PlayerDamageBridge : public CharacterDamageBridge {
public:
    static constexpr float BASE_DODGE_PERCENT = 0.0f;
    float DodgePercent = 0;  // the chance to dodge a hit: 0.2 is 20 %
    void InitData() override;
    void LoadDodgeRateWithEffectBuff();                               // works out DodgePercent anew
    void OnDodgeEffectActive(const EffectHeroDodgeMessage& message);  // an effect that changes the chance to dodge begins or ends
    bool IsDodgeSuccess() const;                                      // decides at random, at each call, whether the hero dodges a hit
    DESCRIBE(PlayerDamageBridge)

protected:
    void Created() override;
    void ProcessTakeDamage(const DamageTransfer& damageTransfer) override;

private:
    EffectSums _evadeEffectBuff;
};

class PlayerSpineBridge : public CharacterSpineBridge {
public:
    std::string effectAnim;  // a clip that loops on a track of its own as long as the hero is on the stage
    TrackEntry PlayAttack(float timeScale) { return PlayAnimation(CharacterConstant::ANIM_TRACK_INDEX, attackAnim, false, timeScale); }
    void PlayEffect();  // starts effectAnim
    DESCRIBE(PlayerSpineBridge, effectAnim)

protected:
    void Enabled() override;
};
