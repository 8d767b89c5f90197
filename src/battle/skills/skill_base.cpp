#include "battle/skills/skill_base.h"

#include "battle/character/character_behaviour.h"
#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_stats_bridge.h"
#include "battle/character/damage_detector.h"
#include "battle/manager_mode_base.h"
#include "battle/skills/skill_deeds.h"
#include "economy/stat_calculator.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"

static constexpr int kHeroTrack = 3;  // the hero's animation track for `heroClip`, on top of his other clips

void SkillBase::Created() {
    for (const auto& part : Owner().Components())
        if (auto* deed = dynamic_cast<SkillDeed*>(part.get())) _deeds.push_back(deed);
    Sub(this, MessageId::skill_remove_all_active_object, [this](const Message&) {
        if (IsActive()) OnForceRemoveActiveSkill();
    });
    Sub(this, MessageId::hero_change, [this](const Message&) {
        if (IsActive()) OnHeroChange();
    });
    if (spine) spine->onHappening = [this](const engine::PuppetHappening& happening) { OnPuppetEvent(happening); };
    if (enemyDetector)
        enemyDetector->OnEnterActionWithCharacterBridgeEvent.Add(
            this, [this](IDamageable*, CharacterBridge* character) { OnFoeSpotted(character); });
}

// ---------------------------------------------------------------- places, targets and damage

bool SkillBase::CanActiveSkill() {
    const ManagerModeBase* mode = ManagerModeBase::instance;
    ownedCharacterBridge = mode ? mode->Player.Get() : nullptr;
    if (!ownedCharacterBridge || !ownedCharacterBridge->IsActive() || ownedCharacterBridge->CharacterStatsBridge->IsDead()) return false;
    return needs == SkillNeeds::Hero || EnemyInReach();
}

CharacterBridge* SkillBase::EnemyInReach() const {
    const CharacterBridge* hero = ownedCharacterBridge;
    return hero && hero->CharacterBehaviour->CheckIfCurrentEnemyInRange() ? hero->CharacterBehaviour->Enemy.Get() : nullptr;
}

Vec2 SkillBase::PositionOf(SkillSpot spot, bool atAnyDistance) const {
    const CharacterBridge* hero = ownedCharacterBridge;
    if (!hero || spot == SkillSpot::None || spot == SkillSpot::Cast) return Owner().Position();
    if (spot == SkillSpot::Hero) return hero->Position();
    if (spot == SkillSpot::HeroBody) return hero->HitPosition();
    const Vec2 reach = hero->CharacterBehaviour->PositionWithMaxAttackRange();
    const CharacterBridge* enemy = atAnyDistance ? hero->CharacterBehaviour->Enemy.Get() : EnemyInReach();
    if (!enemy || spot == SkillSpot::Reach) return reach;
    if (spot == SkillSpot::Enemy) return enemy->SeenPosition();
    if (spot == SkillSpot::Road) return {enemy->HitPosition().x, hero->Position().y};
    return enemy->HitPosition();
}

BigNumber SkillBase::GetCalculatedDamage(bool& isCritical) const {
    isCritical = false;
    if (!ownedCharacterBridge) return BigNumber::Zero();
    return ownedCharacterBridge->CharacterStatsBridge->GetAttackCalculated(isCritical) * skillData.skillDamage *
           StatCalculator::CalculateAllSkillDamage();
}

DamageTransfer SkillBase::LoadDamage() const {
    DamageTransfer damage;
    damage.damageStat = GetCalculatedDamage(damage.isCritical);
    CharacterBridge* hero = ownedCharacterBridge;
    damage.sourceDamage = hero;
    damage.isFromSkill = true;
    const bool isForOne = aim == SkillAim::Enemy || (aim == SkillAim::ByTarget && skillData.skillTarget == SkillTarget::single) ||
                          (aim == SkillAim::UnlessAoe && skillData.skillTarget != SkillTarget::aoe);
    if (isForOne && hero) damage.specificTarget = hero->CharacterBehaviour->Enemy;
    return damage;
}

std::string SkillBase::SoundName() const { return fmt::format("skill_{}", skillId - 100); }

// ---------------------------------------------------------------- effects

static void GiveEffect(CharacterBridge* target, const EffectData& effect, EffectGiver giver) {
    if (target && target->CharacterEffectBridge) target->CharacterEffectBridge->ActiveEffect(effect, giver);
}

void SkillBase::TriggerEffectForSelf() {
    for (const EffectData& effect : skillData.effects)
        if (effect.effectTarget == EffectTarget::self) GiveEffect(ownedCharacterBridge, effect, Giver());
}

void SkillBase::TriggerAllEffects() {
    for (const EffectData& effect : skillData.effects) GiveEffect(ownedCharacterBridge, effect, Giver());
}

void SkillBase::TriggerEffectForEnemy(CharacterBridge* target) {
    for (const EffectData& effect : skillData.effects)
        if (effect.effectTarget == EffectTarget::enemy) GiveEffect(target, effect, Giver());
}

// ---------------------------------------------------------------- a cast

void SkillBase::EnterStatus() {
    if (place != SkillSpot::None) Owner().JumpTo(PositionOf(place) + offset);
    Duration = skillData.skillDuration;
    IsEndlessSkill = skillData.skillDuration == SkillConstant::DURATION_ENDLESS;
    SetInterval();
    StatusStarted = true;
    StatusExited = false;
    _triggersDone = 0;
    _hasSpottedFoe = _isExitAnnounced = false;
    Owner().SetActive(true);
    SingleBehaviour::Of<Sound::SoundManager>().PlaySound(AudioUtility::LoadAudioClip(SoundName()));
    for (SkillDeed* deed : _deeds) {
        deed->_delayLeft = 0;
        deed->Begin(*this);
    }
    _endClipEntry = _heroClipEntry = 0;
    if (!heroClip.empty() && ownedCharacterBridge) PlayHeroClip();
    for (SkillDeed* deed : _deeds)
        if (deed->atStart) deed->DoOrSchedule(*this);
    if (endsAtOnce) ExitStatus();
}

void SkillBase::PhysicsStep(float seconds) {
    if (!StatusStarted || StatusExited) return;
    if (ownedCharacterBridge.WasSet() && !ownedCharacterBridge) {  // the hero has left the stage, and the skill leaves with him
        ExitStatus();
        if (IsActive()) AnnounceExitAndDeSpawn();  // at once, without waiting for endClip
        return;
    }
    if (!IsEndlessSkill) Duration -= seconds;
    UpdateStatus(seconds);
    if (!StatusExited) UpdateInterval(seconds);
    for (size_t i = 0; i < _deeds.size() && !StatusExited; ++i) _deeds[i]->Step(*this, seconds);
    if (!StatusExited && !IsEndlessSkill && Duration <= 0) ExitStatus();
}

void SkillBase::UpdateStatus(float dt) {
    if (speed != 0) return Owner().SetPosition(Owner().Position() + Vec2{speed * dt, 0});
    if (mover == SkillMover::Stays || !ownedCharacterBridge) return;
    // Each physics step moves the skill by a share of the distance to its place: dt / kTime for Glides, almost twice as much for Follows.
    constexpr float kTime = 0.5f;
    const float share = std::min(dt / kTime, 1.0f);
    const Vec2 way = PositionOf(place) + offset - Owner().Position();
    Owner().SetPosition(Owner().Position() + way * (mover == SkillMover::Sticks      ? 1
                                                       : mover == SkillMover::Glides ? share
                                                                                     : share * (2 - share)));
}

void SkillBase::SetInterval() {
    IntervalDuration = !isRate                       ? skillData.skillInterval
                       : skillData.skillInterval > 0 ? 1 / skillData.skillInterval
                                                     : std::numeric_limits<float>::infinity();
}

void SkillBase::UpdateInterval(float dt) {
    if (IntervalDuration > 0) {
        IntervalDuration -= dt;
        return;
    }
    SetInterval();
    OnIntervalTrigger();
}

void SkillBase::OnIntervalTrigger() {
    if (times > 0 && _triggersDone >= times) return ExitStatus();
    bool isDone = false;
    for (size_t i = 0; i < _deeds.size() && !StatusExited; ++i)
        if (_deeds[i]->atInterval) isDone |= _deeds[i]->DoOrSchedule(*this);
    if (isDone) ++_triggersDone;
    if (endsWithLast && _triggersDone >= times && !StatusExited) ExitStatus();
}

void SkillBase::OnFoeSpotted(CharacterBridge* character) {
    if (_hasSpottedFoe || !StatusStarted || StatusExited || !character || character->characterType != CharacterType::Enemy ||
        character->CharacterStatsBridge->IsDead())
        return;
    _hasSpottedFoe = true;
    for (SkillDeed* deed : _deeds)
        if (deed->atSpotting) deed->DoOrSchedule(*this);
    Duration = endsAfterSpotting;
    IsEndlessSkill = false;
}

// ---------------------------------------------------------------- clips

void SkillBase::PlayHeroClip() {
    _heroSpine = ownedCharacterBridge->CharacterSpineBridge;
    _heroClipEntry = _heroSpine->PlayAnimation(kHeroTrack, heroClip, false, 1);
    if (!spine)
        _heroSpine->AnimationEvent.Add(this, [this](const engine::PuppetHappening& happening) {
            if (happening.entry == _heroClipEntry) OnPuppetEvent(happening);
        });
    _heroSpine->WhenComplete(_heroClipEntry, [this, entry = _heroClipEntry] {
        if (entry != _heroClipEntry || StatusExited) return;
        if (!spine && endsWithClip) ExitStatus();
        else StopHeroClip();
    });
}

void SkillBase::StopHeroClip() {
    CharacterSpineBridge* hero = std::exchange(_heroSpine, nullptr);
    if (!hero) return;
    hero->AnimationEvent.Remove(this);
    hero->StopAnimation(kHeroTrack);
}

void SkillBase::OnPuppetEvent(const engine::PuppetHappening& happening) {
    if (happening.kind == engine::PuppetHappening::Completed) {
        if (_endClipEntry && happening.entry == _endClipEntry) AnnounceExitAndDeSpawn();
        else if (endsWithClip && !StatusExited) ExitStatus();
        return;
    }
    for (size_t i = 0; i < _deeds.size() && !StatusExited; ++i)
        if (_deeds[i]->atEvent == happening.name) _deeds[i]->DoOrSchedule(*this);
}

// ---------------------------------------------------------------- the end

void SkillBase::ExitStatus() {
    if (std::exchange(StatusExited, true)) return;
    for (SkillDeed* deed : _deeds) deed->End(*this);
    StopHeroClip();
    if (spine && spine->IsActive() && !endClip.empty()) _endClipEntry = spine->Player().Play(0, endClip, false);
    if (!_endClipEntry) AnnounceExitAndDeSpawn();
    else if (!lastsThroughEndClip) AnnounceExitOnce();
}

void SkillBase::DeSpawnSkill() { SingleBehaviour::Of<PoolService>().DeSpawn(this); }

void SkillBase::AnnounceExitOnce() {
    if (!std::exchange(_isExitAnnounced, true)) AnnounceExit();
}

void SkillBase::AnnounceExitAndDeSpawn() {
    AnnounceExitOnce();
    DeSpawnSkill();
}

void SkillBase::AnnounceExit() {
    if (!isFree) Pub(this, MessageId::skill_exit, skillId);
}

void SkillBase::OnForceRemoveActiveSkill() {
    ExitStatus();
    DeSpawnSkill();  // at once, without waiting for endClip
}

void SkillBase::OnHeroChange() {
    const ManagerModeBase* mode = ManagerModeBase::instance;
    ownedCharacterBridge = mode ? mode->Player.Get() : nullptr;
    if (!ownedCharacterBridge) ExitStatus();
}
