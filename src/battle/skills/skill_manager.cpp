#include "battle/skills/skill_manager.h"

#include <algorithm>
#include <utility>

#include "battle/game_play_helper.h"
#include "battle/skills/skill_base.h"
#include "foundation/singleton.h"
#include "heroes/skills/skill_service.h"

static SkillService& Skills() { return PlayerService::Of<SkillService>(); }

SkillManager& SkillManager::Of() {
    auto& there = Singleton::Of<engine::Ref<SkillManager>>();
    if (there) return *there;
    engine::Object* home = engine::Object::Make("skills", &engine::Game::Current().World());
    home->survives = true;
    there = home->Add<SkillManager>();
    return *there;
}

void SkillManager::Initialize() { _isInitialized = true; }

void SkillManager::Created() {
    Sub(this, MessageId::skill_exit, [this](const Message& m) { OnSkillExit(m.As<int>()); });
    Sub(this, MessageId::effect_cooldown_skill_effect_active,
        [this](const Message& m) { OnCooldownSkillEffectActive(m.As<EffectData>()); });
    Sub(this, MessageId::skill_equipped, [this](const Message& m) { OnNewSkillEquipped(m.As<EquipSkillMessage>()); });
    Sub(this, MessageId::skill_refresh_cool_down_new_mode, [this](const Message&) { RefreshAllSkillCooldown(); });
    Sub(this, MessageId::select_snapshot_finish, [this](const Message&) { _isNoSkillReady = false; });
}

// ---------------------------------------------------------------- casts

bool SkillManager::Cast(int skillId, bool isFree) {
    SkillBase* skill = GamePlayHelper::SpawnSkill(skillId);
    if (!skill) return false;
    if (!Skills().TryGetSkillEffectDataMessage(skillId, skill->skillData)) {
        skill->DeSpawnSkill();
        return false;
    }
    skill->isFree = isFree;
    if (!isFree) {
        CooldownRecord record;
        record.skillId = skillId;
        record.remainTime = record.wholeTime = skill->GetCooldownTime();
        record.duration = skill->skillData.skillDuration;
        if (CooldownRecord* old = Find(skillId)) *old = record;
        else _skillCooldown.push_back(record);
        ForgetRemovedSkill(skillId);
        Pub(this, MessageId::skill_active, skillId);
    }
    skill->EnterStatus();
    return true;
}

bool SkillManager::ActiveSkill(int skillId) { return IsSkillCooldown(skillId) && Cast(skillId, false); }
bool SkillManager::CastForFree(int skillId) { return Cast(skillId, true); }

// The hero spends half of his time on the way to the next foe. A tap in that time must not be lost.
void SkillManager::CastSoon(int skillId) {
    if (!IsSkillCooldown(skillId) || std::ranges::count(_waitingForTarget, skillId)) return;
    if (!Cast(skillId, false)) _waitingForTarget.push_back(skillId);
}

// Casts at most one skill, the first of the sockets that can be used now.
void SkillManager::UpdateAutoSkill() {
    if (_isNoSkillReady) return;
    const SkillService& skills = Skills();
    bool isAnyReady = false;
    for (int slot = SkillConstant::SKILL_SLOT_START; slot <= SkillConstant::SKILL_SLOT_MAX; ++slot) {
        const int skillId = skills.GetSkillInSlot(slot);
        if (skillId == SkillConstant::SKILL_NONE || !IsSkillCooldown(skillId)) continue;
        isAnyReady = true;
        if (Cast(skillId, false)) return;
    }
    _isNoSkillReady = !isAnyReady;
}

void SkillManager::PhysicsStep(float seconds) {
    for (CooldownRecord& record : _skillCooldown) record.elapsed += seconds;
    std::erase_if(_skillCooldown, [&](CooldownRecord& record) {
        const bool isKept = record.CountDown(seconds);
        if (record.remainTime <= 0) _isNoSkillReady = false;
        if (isKept) return false;
        ForgetRemovedSkill(record.skillId);
        return true;
    });
    for (const int skillId : std::exchange(_waitingForTarget, {}))
        if (Skills().Sockets().IsEquipped(skillId)) CastSoon(skillId);
    if (_isInitialized && Skills().GetAutoSkill()) UpdateAutoSkill();
}

void SkillManager::OnSkillExit(int skillId) {
    CooldownRecord* record = Find(skillId);
    if (!record) return;
    record->canCount = true;
    record->isCastRunning = false;
}

// ---------------------------------------------------------------- cooldowns

SkillManager::CooldownRecord* SkillManager::Find(int skillId) {
    const auto found = std::ranges::find(_skillCooldown, skillId, &CooldownRecord::skillId);
    return found == _skillCooldown.end() ? nullptr : &*found;
}

bool SkillManager::IsSkillCooldown(int skillId) const {
    const CooldownRecord* record = Find(skillId);
    return !record || record->remainTime <= 0;
}

float SkillManager::DurationLeft(int skillId) const {
    const CooldownRecord* record = Find(skillId);
    if (!record || !record->isCastRunning) return 0;
    return record->duration == SkillConstant::DURATION_ENDLESS ? 1
           : record->duration > 0                              ? std::clamp(1 - record->elapsed / record->duration, 0.0f, 1.0f)
                                                               : 0;
}

float SkillManager::CooldownLeft(int skillId) const {
    const CooldownRecord* record = Find(skillId);
    return record && record->canCount && record->wholeTime > 0 ? std::clamp(record->remainTime / record->wholeTime, 0.0f, 1.0f) : 0;
}

void SkillManager::RefreshAllSkillCooldown() {
    _waitingForTarget.clear();
    for (CooldownRecord& record : _skillCooldown) {
        record.remainTime = 0;
        record.isCastRunning = false;
    }
}

void SkillManager::OnCooldownSkillEffectActive(const EffectData& effect) {
    if (effect.effectType == EffectType::cooldown_all_skills)
        for (CooldownRecord& record : _skillCooldown) record.remainTime = EffectHelper::CalculateEffectValue(record.remainTime, effect);
    if (effect.effectType != EffectType::cooldown_longest_skill) return;
    CooldownRecord* longest = nullptr;
    for (CooldownRecord& record : _skillCooldown)
        if (record.skillId != effect.effectTargetId && (!longest || record.remainTime > longest->remainTime)) longest = &record;
    if (longest) longest->remainTime = EffectHelper::CalculateEffectValue(longest->remainTime, effect);
}

void SkillManager::ForgetRemovedSkill(int skillId) {
    std::erase_if(_skillRemoveWhenActive, [skillId](const auto& removed) { return removed.first == skillId; });
}

// Remembers the cooldown that a skill has left when it is taken out of its socket, so that putting it in again does not make it ready sooner.
// A skill that has only moved to another socket goes on cooling down.
void SkillManager::OnNewSkillEquipped(const EquipSkillMessage& message) {
    _isNoSkillReady = false;
    CooldownRecord* record = Find(message.skillId);
    if (!record) return;
    if (!Skills().Sockets().IsEquipped(message.skillId)) {
        ForgetRemovedSkill(message.skillId);
        _skillRemoveWhenActive.emplace_back(message.skillId, record->remainTime);
        return;
    }
    const auto removed = std::ranges::find(_skillRemoveWhenActive, message.skillId, &std::pair<int, float>::first);
    if (removed == _skillRemoveWhenActive.end()) return;
    record->remainTime = removed->second;
    record->canCount = true;
    _skillRemoveWhenActive.erase(removed);
}
