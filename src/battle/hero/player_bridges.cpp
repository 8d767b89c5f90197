#include "battle/hero/player_bridges.h"

#include "battle/character/effect_kinds.h"
#include "economy/player_stats_service.h"
#include "economy/stat_calculator.h"
#include "foundation/sound/audio_utility.h"

static const Stats& PlayerStats() { return PlayerService::Of<PlayerStatsService>().GetPlayerStats(); }

// ---------------------------------------------------------------- stats

void PlayerStatsBridge::Created() {
    CharacterStatsBridge::Created();
    Sub(this, MessageId::player_stat_enhance_success,
        [this](const Message& message) { OnStatEnhanceSuccess(message.As<PlayerStatEnhanceMessage>()); });
    Sub(this, MessageId::player_stat_change, [this](const Message&) { OnPlayerStatChange(); });
}

void PlayerStatsBridge::InitStats() {
    LoadStatsFromPlayer();
    CharacterStatsBridge::InitStats();
}

void PlayerStatsBridge::LoadStatsFromPlayer() {
    constantStats = currentStats = PlayerStats();
    CurrentHealth = PredictHealth = currentStats.GetStat(StatType::health);
    NotifyCharacterHealthBar();
    _regenHealth.Restart();
    AutoRegenHealthPlayer().Forget();
}

engine::Task<> PlayerStatsBridge::AutoRegenHealthPlayer() {
    while (true) {
        co_await Delay(engine::Scaled{1}, _regenHealth);
        if (IsDead()) co_return;
        ChangeHealth(true, currentStats.GetStat(StatType::health_regen), false);
    }
}

void PlayerStatsBridge::NotifyCharacterDie() {
    _regenHealth.End();
    // Eight heroes have a voice: hero_1_die is that of 101.
    SingleBehaviour::Of<Sound::SoundManager>().PlaySound(
        AudioUtility::LoadAudioClip(fmt::format("hero_{}_die", CharacterBridge->heroId - 100)));
    CharacterStatsBridge::NotifyCharacterDie();
}

void PlayerStatsBridge::OnPlayerStatChange() {
    constantStats = PlayerStats();
    RefreshCurrentStats();
}

void PlayerStatsBridge::OnStatEnhanceSuccess(const PlayerStatEnhanceMessage& message) {
    constantStats = PlayerStats();  // all stats: one purchase may raise several of them
    if (StatHelper::GetParentStatType(message.StatType) == StatType::health) RefreshCurrentStats();
    else RebuildCurrentStats();
    if (!enhanceEffect || !IsActive()) return;
    enhanceEffect->SetActive(false);
    enhanceEffect->SetActive(true);
}

void PlayerStatsBridge::Disabled() {
    _regenHealth.End();
    if (enhanceEffect) enhanceEffect->SetActive(false);  // otherwise it would play when the hero appears again
}

// ---------------------------------------------------------------- hits

void PlayerDamageBridge::Created() {
    Sub(this, MessageId::effect_hero_dodge_active,
        [this](const Message& message) { OnDodgeEffectActive(message.As<EffectHeroDodgeMessage>()); });
    Sub(this, MessageId::effect_passive_changed, [this](const Message&) { LoadDodgeRateWithEffectBuff(); });
}

void PlayerDamageBridge::InitData() {
    CharacterDamageBridge::InitData();
    LoadDodgeRateWithEffectBuff();
}

void PlayerDamageBridge::LoadDodgeRateWithEffectBuff() {
    const float rate = EffectHelper::CalculateEffectValue(StatCalculator::CalculateHeroDodgeBuff(BASE_DODGE_PERCENT), _evadeEffectBuff);
    DodgePercent = std::min(rate, HeroConstant::HERO_DODGE_MAX);
}

void PlayerDamageBridge::OnDodgeEffectActive(const EffectHeroDodgeMessage& message) {
    if (message.isActive) _evadeEffectBuff.Add(message.calculationType, message.value);
    else _evadeEffectBuff.Remove(message.calculationType, message.value);
    LoadDodgeRateWithEffectBuff();
}

bool PlayerDamageBridge::IsDodgeSuccess() const { return GetGame().GetRandom().Range(0.01f, 1.0f) <= DodgePercent; }

void PlayerDamageBridge::ProcessTakeDamage(const DamageTransfer& damageTransfer) {
    if (!IsDodgeSuccess()) CharacterDamageBridge::ProcessTakeDamage(damageTransfer);
}

// ---------------------------------------------------------------- clips

void PlayerSpineBridge::Enabled() {
    CharacterSpineBridge::Enabled();
    PlayEffect();
}

void PlayerSpineBridge::PlayEffect() {
    constexpr int kEffectTrack = 3;
    PlayAnimation(kEffectTrack, effectAnim, true, 1);
}
