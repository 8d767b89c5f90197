#include "heroes/skills/skill_service.h"

#include "analytics/tool_tracking_service.h"
#include "economy/stat_calculator.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "uikit/notification_service.h"

using SkillConstant::SKILL_NONE;

static void PushRedDot(NotificationType place) { Singleton::Of<NotificationService>().PushNotification(place); }

void SkillService::Initialize() {
    _config = &Skill::SkillConfigData::Load();
    _ladder.SetUp({ResourceType::skill, LogicCode::SKILL_ALREADY_MAX_LEVEL, _config->GetAllSkillId(), [this](int level) { return _config->GetFragmentRequireOfLevel(level); },
                   [this](int id) { return _config->GetRarityType(id); }},
                  [this]() -> auto& { return GetRecord().SkillOwned; }, &PlayerSkill::SkillId);
    _sockets.SetUp({.count = SkillConstant::SKILL_SLOT_MAX, .firstFeature = FeatureType::skill_slot1, .notOwned = LogicCode::SKILL_NOT_OWNED_YET,
                    .alreadyEquipped = LogicCode::SKILL_ALREADY_EQUIPPED, .notUnlocked = LogicCode::SKILL_SLOT_IS_NOT_UNLOCKED},
                   _ladder, [this]() -> auto& { return GetRecord().SkillSlots; }, &PlayerSkillSlot::SkillSlot, &PlayerSkillSlot::SkillId);
    UpdatePlayerCollection();
}

void SkillService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    FileById(GetRecord().SkillOwned, &PlayerSkill::SkillId);
    FileById(GetRecord().SkillSlots, &PlayerSkillSlot::SkillSlot);
    _sockets.Renew();
    Rebuild();
}

void SkillService::Rebuild() {
    _ownedEffects.clear();
    for (const int id : _ladder.GetOwned())
        for (const EffectData& effect : _config->GetSkillOwnedEffect(id, GetSkillLevel(id))) _ownedEffects.push_back(effect);
}

// ---------------------------------------------------------------- the sockets

ResultCode SkillService::OnSocketsChanged(const SocketResult& result) {
    if (!result.IsSuccess() || result.changes.empty()) return result;
    SavePlayerCollection();
    for (const SocketChange& change : result.changes) {
        Pub(this, MessageId::skill_equipped, EquipSkillMessage{change.slot, change.now == SKILL_NONE ? change.before : change.now});
        PushRedDot(static_cast<NotificationType>(static_cast<int>(NotificationType::skill_slot_1) + change.slot - 1));
        if (change.now != SKILL_NONE) ToolTrackingService::TrackingItemEquip("skill", change.now, GetSkillLevel(change.now), change.slot);
    }
    return result;
}

ResultCode SkillService::EquipSkill(int skillId, int skillSlot) { return OnSocketsChanged(_sockets.Equip(skillId, skillSlot)); }
ResultCode SkillService::TryQuickEquipSkill(int skillId) { return OnSocketsChanged(_sockets.QuickEquip(skillId)); }
void SkillService::UnEquipSkill(int skillId) { OnSocketsChanged(_sockets.UnEquip(skillId)); }
void SkillService::QuickEquip() { OnSocketsChanged(_sockets.EquipHighest()); }

void SkillService::OnChangeAutoSkill(bool isAuto) {
    GetRecord().AutoSkill = isAuto;
    SavePlayerCollection();
}

// ---------------------------------------------------------------- what they do

bool SkillService::TryGetSkillEffectDataMessage(int skillId, SkillEffectDataMessage& message) const {
    Skill::SkillEffectConfigCsv row;
    const bool isKnown = _config->TryGetSkillEffectConfig(skillId, row);
    message = isKnown ? row.AtLevel(GetSkillLevel(skillId)) : SkillEffectDataMessage();
    message.skillDamage = StatCalculator::CalculateSkillBuffId(message.skillDamage, skillId);
    message.skillCooldown = StatCalculator::CalculateAllSkillCooldownReduction(message.skillCooldown);
    return isKnown;
}

float SkillService::GetActivateCooldownTime(int skillId) const {
    Skill::SkillEffectConfigCsv row;
    _config->TryGetSkillEffectConfig(skillId, row);
    return row.skillDuration;
}

float SkillService::GetCooldownTime(int skillId) const {
    SkillEffectDataMessage message;
    TryGetSkillEffectDataMessage(skillId, message);
    return message.skillCooldown;
}

std::string SkillService::GetSkillDescription(int skillId) const {
    SkillEffectDataMessage message;
    if (!TryGetSkillEffectDataMessage(skillId, message)) return {};
    const auto p = message.GetParam();
    return LocalizeService::GetLocalizedString("skill_" + std::to_string(skillId), {p[0], p[1], p[2], p[3], p[4]});
}

Stats SkillService::GetSingleSkillOwnedEffectByStats(int skillId, int baseLevelCheck) const {
    return _config->GetSkillOwnedEffectByStats(skillId, baseLevelCheck < 0 ? GetSkillLevel(skillId) : baseLevelCheck);
}

Stats SkillService::GetTotalOwnedEffectByStats() const {
    Stats total;
    for (const int id : _ladder.GetOwned()) CollectibleConfig::AddStats(total, GetSingleSkillOwnedEffectByStats(id));
    return total;
}

// ---------------------------------------------------------------- what happens to them

void SkillService::OnEarnSkill(int skillId, int number) {
    const auto earned = _ladder.Earn(skillId, number);
    if (earned == CollectibleLadder::Earned::Nothing) return;
    Rebuild();
    SavePlayerCollection();
    if (earned == CollectibleLadder::Earned::New) {
        Pub(this, MessageId::skill_new_owned);
        ToolTrackingService::TrackingItemUnlock("skill", skillId);
    }
    PushRedDot(NotificationType::skill_enhance);
}

void SkillService::OnRisen(MessageId message) {
    Rebuild();
    SavePlayerCollection();
    Pub(this, message);
    PushRedDot(NotificationType::skill_enhance);
    PushRedDot(NotificationType::item_linking);
}

void SkillService::EnhanceOneSkill(int skillId) {
    const ResultCode result = _ladder.EnhanceOne(skillId);
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    OnRisen(MessageId::skill_enhanced);
}

void SkillService::EnhanceAllSkills() {
    const EnhanceAllResult result = _ladder.EnhanceAll();
    if (!result.IsChanged()) return;
    OnRisen(MessageId::skill_enhanced);
    result.ShowFused();
}

ResultCodeWithReward SkillService::FuseOneSkill(int skillId) {
    const ResultCodeWithReward result = _ladder.FuseOne(skillId);
    if (result.IsSuccess()) OnRisen(MessageId::skill_fused);
    return result;
}
