#include "home/mainmenu/skill_bar.h"

#include "analytics/trackers.h"
#include "battle/gameplay_mode_controller.h"
#include "battle/skills/skill_manager.h"
#include "campaign/campaign_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "heroes/skills/skill_service.h"
#include "uikit/feature_gate.h"
#include "uikit/menu_messages.h"
#include "uikit/unlock_feature_service.h"

static SkillService& Skills() { return PlayerService::Of<SkillService>(); }

// ---------------------------------------------------------------- a socket

void UISkillElement::Created() {
    activeSkillBtn->onClick = [this] { SkillManager::Of().CastSoon(_skillId); };
    iconPlus->onClick = [this] {
        const ManagerModeBase* stage = Singleton::Of<GameplayModeController>().currentModeActive;
        if (stage && stage->gameplayMode != GameplayMode::campaign)
            return UIService::ShowToastNotification(LocalizeService::GetLocalizedString("skills_chosen_at_home"));
        Pub(this, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_skill});
    };
    Sub(this, MessageId::skill_equipped, [this](const Message& m) {
        if (m.As<EquipSkillMessage>().slotId == slot) LoadData();
    });
    for (const MessageId id : {MessageId::unlock_feature_has_new_unlocked, MessageId::campaign_stage_change})
        Sub(this, id, [this](const Message&) { LoadData(); });
}

void UISkillElement::LoadData() {
    _skillId = Skills().GetSkillInSlot(slot);
    const bool isFilled = _skillId != SkillConstant::SKILL_NONE;
    filledObj->SetActive(isFilled);
    const bool isOpen = FeatureGate::IsOpen(static_cast<FeatureType>(static_cast<int>(FeatureType::skill_slot1) + slot - 1));
    openObj->SetActive(isOpen);
    iconPlus->Owner().SetActive(isOpen && !isFilled);
    if (isFilled) skillIcon->SetSprite(LoadSpriteService::LoadSkillIconCircle(_skillId));
    Frame(0);
}

void UISkillElement::Frame(float) {
    if (_skillId == SkillConstant::SKILL_NONE || !GetGame().IsPainted()) return;
    const auto show = [](Image& image, float amount) {
        image.amount = amount;
        image.Owner().SetActive(amount > 0);
    };
    const SkillManager& skills = SkillManager::Of();
    show(*coolDownActivateImage, skills.DurationLeft(_skillId));
    show(*cooldownImage, skills.CooldownLeft(_skillId));
}

// ---------------------------------------------------------------- all of them

void SkillBar::Created() {
    autoSkillBtn->onClick = [this] { OnClickAutoSkill(); };
    for (const MessageId id : {MessageId::unlock_feature_has_new_unlocked, MessageId::campaign_stage_change})
        Sub(this, id, [this](const Message&) { ShowAutoSkillSwitch(); });
}

void SkillBar::Initialize() {
    SkillManager::Of().Initialize();
    for (const auto& element : skillElements) element->LoadData();
    ShowAutoSkillSwitch();
}

// Shows the switch once its feature is open. Until then skills are always cast automatically.
void SkillBar::ShowAutoSkillSwitch() {
    const bool isOpen = Singleton::Of<UnlockFeatureService>().IsUnlocked(FeatureType::auto_skill);
    autoSkillBtn->Owner().SetActive(isOpen);
    onObj->SetActive(Skills().GetAutoSkill());
    offObj->SetActive(!Skills().GetAutoSkill());
}

void SkillBar::OnClickAutoSkill() {
    Skills().OnChangeAutoSkill(!Skills().GetAutoSkill());
    ShowAutoSkillSwitch();
    if (Skills().GetAutoSkill()) FirebaseButtonClickTracker::LogAutoSkill(PlayerService::Of<CampaignService>().GetCurrentStage());
}
