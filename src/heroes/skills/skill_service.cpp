#include "heroes/skills/skill_service.h"

#include "economy/stat_calculator.h"
#include "foundation/localize_service.h"

SkillService::SkillService() : PlayerServiceOf("player_skills") {}

void SkillService::Initialize() {
    _config = &Skill::SkillConfigData::Load();
    _ladder.SetUp(
        {ResourceType::skill, LogicCode::SKILL_ALREADY_MAX_LEVEL, _config->GetAllSkillId(),
            [this](int level) { return _config->GetFragmentRequireOfLevel(level); }, [this](int id) { return _config->GetRarityType(id); }},
        [this]() -> auto& { return GetRecord().SkillOwned; }, &PlayerSkill::SkillId);
    _sockets.SetUp(
        {.count = SkillConstant::SKILL_SLOT_MAX,
            .firstFeature = FeatureType::skill_slot1,
            .notOwned = LogicCode::SKILL_NOT_OWNED_YET,
            .alreadyEquipped = LogicCode::SKILL_ALREADY_EQUIPPED,
            .notUnlocked = LogicCode::SKILL_SLOT_IS_NOT_UNLOCKED},
        _ladder, [this]() -> auto& { return GetRecord().SkillSlots; }, &PlayerSkillSlot::SkillSlot, &PlayerSkillSlot::SkillId);
    SetSignals({ResourceType::skill, MessageId::skill_new_owned, MessageId::skill_enhanced, MessageId::skill_fused,
        NotificationType::skill_enhance, NotificationType::skill_slot_1, true});
    UpdatePlayerCollection();
}

void SkillService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    RekeyById(GetRecord().SkillOwned, &PlayerSkill::SkillId);
    RekeyById(GetRecord().SkillSlots, &PlayerSkillSlot::SkillSlot);
    OnNewRecord();
}

void SkillService::PublishSocketChange(const SocketChange& change) {
    Pub(this, MessageId::skill_equipped,
        EquipSkillMessage{change.slot, change.now == SkillConstant::SKILL_NONE ? change.before : change.now});
}

void SkillService::OnChangeAutoSkill(bool isAuto) {
    GetRecord().AutoSkill = isAuto;
    SavePlayerCollection();
}

// ---------------------------------------------------------------- casting

bool SkillService::TryGetSkillEffectDataMessage(int skillId, SkillEffectDataMessage& message) const {
    Skill::SkillEffectConfigCsv row;
    const bool isKnown = _config->TryGetSkillEffectConfig(skillId, row);
    message = isKnown ? row.AtLevel(GetSkillLevel(skillId)) : SkillEffectDataMessage();
    message.skillDamage = StatCalculator::CalculateSkillBuffId(message.skillDamage, skillId);
    message.skillCooldown = StatCalculator::CalculateAllSkillCooldownReduction(message.skillCooldown);
    return isKnown;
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
