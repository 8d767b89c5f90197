#include "battle/character/character_stats_bridge.h"

#include <cmath>

#include "battle/character/battle_widgets.h"
#include "battle/character/character_effect_bridge.h"
#include "battle/game_play_helper.h"
#include "economy/player_stats_service.h"
#include "economy/stat_calculator.h"

void CharacterStatsBridge::Created() { InitStats(); }
void CharacterStatsBridge::InitStats() { statChangeBuffTaking = {}; }

void CharacterStatsBridge::NotifyCharacterDie() {
    if (CharacterBridge->CharacterEffectBridge) CharacterBridge->CharacterEffectBridge->RemoveAllEffect();
    Pub(this, MessageId::character_die, CharacterBridge->InstanceId());
}

// ---------------------------------------------------------------- attack

bool CharacterStatsBridge::RollCritical(BigNumber& attack) const {
    const auto& player = PlayerService::Of<PlayerStatsService>();
    const bool isCritical = player.IsCritical();
    if (isCritical) attack = attack * player.GetPlayerStat(StatType::critical_damage);
    return isCritical;
}

BigNumber CharacterStatsBridge::GetAttackCalculated(bool& isCritical) const {
    BigNumber attack = GetCurrentAttack();
    isCritical = RollCritical(attack);
    return attack;
}

BigNumber CharacterStatsBridge::GetHeroAttackCalculated(bool& isCritical) const {
    BigNumber attack = GetCurrentAttack() * StatCalculator::CalculateNormalAttackDamageBuff();
    isCritical = RollCritical(attack);
    return attack;
}

int CharacterStatsBridge::GetMultiShoot() const {
    engine::Random& chance = GetGame().GetRandom();
    if (currentStats.GetTripleShot() >= chance.Range(0.001f, 1.0f)) return StatConstant::NUMBER_TRIPLE_SHOOT;
    if (currentStats.GetDoubleShot() >= chance.Range(0.001f, 1.0f)) return StatConstant::NUMBER_DOUBLE_SHOOT;
    return 1;
}

// ---------------------------------------------------------------- health

float CharacterStatsBridge::GetCurrentHealthPercent() const {
    if (IsDead()) return 0;
    const double hundredths = std::nearbyint(static_cast<double>(CurrentHealth / currentStats.GetStat(StatType::health)) * 100);
    return static_cast<float>(std::max(hundredths, 1.0) / 100);
}

void CharacterStatsBridge::ChangeHealth(bool isAdd, const BigNumber& healthChange, bool isCritical, bool isAside) {
    if (isAdd) {
        CurrentHealth = std::min(CurrentHealth + healthChange, currentStats.GetStat(StatType::health));
    } else {
        CurrentHealth = CurrentHealth - healthChange;
        if (IsDead()) CurrentHealth = BigNumber::Zero();
        GamePlayHelper::ShowHpTextInGame(
            CharacterBridge->TextPosition(), healthChange, isCritical, isAside, CharacterBridge->characterType == CharacterType::Player);
    }
    NotifyCharacterHealthBar();
    if (IsDead()) NotifyCharacterDie();
}

// Whether shots may still be in flight at this fighter (the longest flies 1.5 s). After that PredictHealth no longer counts: without this a
// fighter who was predicted dead and survived would never be attacked again.
bool CharacterStatsBridge::MayShotsStillArrive() const {
    constexpr double kLongestFlight = 1.5;
    return GetGame().ScaledNow() - _lastShotAt < kLongestFlight;
}

bool CharacterStatsBridge::IsPredictDead() const { return !PredictHealth.IsGreaterThanZero() && (IsDead() || MayShotsStillArrive()); }

void CharacterStatsBridge::ChangePredictHealth(bool isAdd, const BigNumber& healthChange) {
    if (isAdd) {
        PredictHealth = std::min(PredictHealth + healthChange, currentStats.GetStat(StatType::health));
    } else {
        if (!MayShotsStillArrive()) PredictHealth = CurrentHealth;
        PredictHealth = PredictHealth - healthChange;
        _lastShotAt = GetGame().ScaledNow();
    }
    if (!PredictHealth.IsGreaterThanZero()) PredictHealth = BigNumber::Zero();
}

void CharacterStatsBridge::RegenHealthByPercent(float regenPercent) {
    ChangeHealth(true, currentStats.GetStat(StatType::health) * regenPercent, false);
}

void CharacterStatsBridge::ChangeHealthByPercent(float percent) {
    CurrentHealth = currentStats.GetStat(StatType::health) * percent;
    NotifyCharacterHealthBar();
}

void CharacterStatsBridge::NotifyCharacterHealthBar() {
    Pub(this, MessageId::character_health_change,
        HealthBarChangeMessage{CharacterBridge->InstanceId(), GetCurrentHealthPercent(), CurrentHealth.GetValueTextInNormal()});
}

// ---------------------------------------------------------------- temporary bonuses

void CharacterStatsBridge::OnStatEffectBuffAdd(const EffectData& effectData) {
    const auto stat = static_cast<size_t>(effectData.effectTargetId);
    if (stat == 0 || stat >= statChangeBuffTaking.size()) return;
    statChangeBuffTaking[stat].Add(effectData.effectCalculation, effectData.effectValue);
    RefreshCurrentStats();
}

void CharacterStatsBridge::OnStatEffectBuffRemove(const EffectData& effectData) {
    const auto stat = static_cast<size_t>(effectData.effectTargetId);
    if (stat == 0 || stat >= statChangeBuffTaking.size() || !statChangeBuffTaking[stat].Has(effectData.effectCalculation)) return;
    statChangeBuffTaking[stat].Remove(effectData.effectCalculation, effectData.effectValue);
    RefreshCurrentStats();
}

void CharacterStatsBridge::RebuildCurrentStats() {
    currentStats = BaseOfCurrentStats();
    for (size_t i = 1; i < statChangeBuffTaking.size(); ++i) {
        const auto stat = static_cast<StatType>(i);
        if (!statChangeBuffTaking[i].IsEmpty())
            currentStats.ReplaceStat(stat, EffectHelper::CalculateEffectValue(currentStats.GetStat(stat), statChangeBuffTaking[i]));
    }
}

void CharacterStatsBridge::RefreshCurrentStats() {
    const float percent = GetCurrentHealthPercent();
    RebuildCurrentStats();
    CurrentHealth = currentStats.GetStat(StatType::health) * percent;
}
