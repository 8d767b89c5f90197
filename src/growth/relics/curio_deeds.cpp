#include "growth/relics/curio_deeds.h"

#include "battle/character/battle_widgets.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/game_play_helper.h"
#include "battle/manager_mode_base.h"
#include "battle/skills/skill_manager.h"
#include "engine/tween.h"

// The messages at which the skills of relics and artifacts (deeds) begin anew. The last two are the ring dungeon's: a wave is won, and the
// next one starts. Deeds that need only one of them, or none, leave out the end of the list.
static constexpr std::array WAVE_MESSAGES = {MessageId::on_enter_game_mode, MessageId::campaign_wave_change,
    MessageId::dungeon_gem_wave_change, MessageId::dungeon_relic_wave_change, MessageId::dungeon_ring_win,
    MessageId::dungeon_ring_start_wave};

// ---------------------------------------------------------------- the base class

std::unique_ptr<CurioDeed> CurioDeed::Make(CurioDeedType type) {
    switch (type) {
        case CurioDeedType::none: break;
        case CurioDeedType::casts: return std::make_unique<IntervalCastDeed>();
        case CurioDeedType::casts_each_wave: return std::make_unique<WaveCastDeed>();
        case CurioDeedType::helps: return std::make_unique<PermanentEffectDeed>();
        case CurioDeedType::helps_in_need: return std::make_unique<LowHealthEffectDeed>();
        case CurioDeedType::helps_later: return std::make_unique<DelayedEffectDeed>();
    }
    return nullptr;
}

void CurioDeed::InitData(const CurioSkillCsv& skillData, EffectGiver giver, int level, const engine::Sprite* picture) {
    _skillData = &skillData;
    _giver = giver;
    _level = level;
    _picture = picture;
}

void CurioDeed::SetLevel(int level) {
    _level = level;
    OnLevelChange();
}

void CurioDeed::StopListening() {
    for (ISubscription& subscription : std::exchange(_subscriptions, {})) subscription.Unsubscribe();
}

void CurioDeed::Dispose() {
    StopListening();
    OnExitStatus();
}

void CurioDeed::OnUpdate(float dt) {
    Duration = std::max(0.0f, Duration - dt);
    if (Duration == 0) TriggerSkill();
}

CharacterBridge* CurioDeed::Hero() {
    const ManagerModeBase* mode = ManagerModeBase::instance;
    return mode ? mode->Player.Get() : nullptr;
}

bool CurioDeed::UseSkill() {
    if (_skillData->effects.empty() || !SkillManager::Of().CastForFree(_skillData->effects[0].effectTargetId)) return false;
    ShowPicture();
    return true;
}

bool CurioDeed::ActivateEffects() {
    const CharacterBridge* hero = Hero();
    if (!hero) return false;
    for (const EffectData& effect : _skillData->GetEffectsOriginal(_level)) hero->CharacterEffectBridge->ActiveEffect(effect, _giver);
    return true;
}

void CurioDeed::RemoveEffects() {
    if (const CharacterBridge* hero = Hero())
        for (const CurioSkillEffectCsv& effect : _skillData->effects) hero->CharacterEffectBridge->RemoveEffect(effect.effectType, _giver);
}

void CurioDeed::ListenForNewWave(std::span<const MessageId> messages, const std::function<void()>& then) {
    for (const MessageId message : messages) Listen(message, [then](const Message&) { then(); });
}

// ---------------------------------------------------------------- the deeds

void WaveCastDeed::OnEnterStatus() {
    ListenForNewWave(std::span(WAVE_MESSAGES).first(5), [this] { _canUse = true; });
}

void PermanentEffectDeed::OnEnterStatus() {
    Listen(HeroLifeMessage::Begins, [this](const Message&) { ActivateEffects(); });
    ActivateEffects();
}

void LowHealthEffectDeed::OnEnterStatus() {
    ListenForNewWave(std::span(WAVE_MESSAGES).first(4), [this] { _canUse = true; });
    Listen(MessageId::character_health_change, [this](const Message& message) {
        const auto& health = message.As<HealthBarChangeMessage>();
        const CharacterBridge* hero = Hero();
        if (!_canUse || !hero || health.InstanceId != hero->InstanceId() || health.CurrentHealthPercent > GetSkillValue() ||
            hero->CharacterStatsBridge->IsDead())
            return;
        _canUse = false;  // before the effects are given: they change the hero's health, which runs this code again
        ActivateEffects();
        ShowPicture();
    });
}

void DelayedEffectDeed::OnEnterStatus() {
    ListenForNewWave(WAVE_MESSAGES, [this] { Reset(); });
    Listen(HeroLifeMessage::Begins, [this](const Message&) {
        if (_didUse) ActivateEffects();
    });
    Duration = GetSkillValue();
}

void DelayedEffectDeed::Reset() {
    _didUse = false;
    Duration = GetSkillValue();
    RemoveEffects();
}

void DelayedEffectDeed::TriggerSkill() {
    if (_didUse || !ActivateEffects()) return;
    _didUse = true;
    ShowPicture();
}

// ---------------------------------------------------------------- the picture above the hero

void CurioDeed::ShowPicture() {
    CharacterBridge* hero = Hero();
    Object* shown = hero ? GamePlayHelper::SpawnEffect("curio_picture", hero->Position()) : nullptr;
    if (shown) shown->Get<CurioPicture>()->Show(_picture, hero);
}

void CurioPicture::Show(const engine::Sprite* picture, CharacterBridge* hero) {
    icon->SetSprite(picture);
    _hero = &hero->Owner();
    Owner().SetScale(0.3f);
    engine::ScaleTo(Owner(), {1, 1}, engine::Scaled{0.25}, {.ease = engine::EaseType::BackEaseOut});
    LateFrame(0);
}

void CurioPicture::LateFrame(float) {
    if (_hero) Owner().JumpTo(_hero->Position() + above);
}
