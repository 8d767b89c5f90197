// Spends every copy of a skill on levels and equips the best skills.
#include "battle/skills/skill_manager.h"
#include "heroes/skills/skill_service.h"
#include "playcurve/feature_player.h"

namespace {

class SkillPlayer : public FeaturePlayer {
    engine::Task<> ClaimAndPlay() override {
        SkillManager::Of().Initialize();  // as the home screen does it
        co_return;
    }
    void SpendAndEquip() override {
        SkillService& skills = PlayerService::Of<SkillService>();
        skills.EnhanceAll();
        if (person->seesMoreThanDots) skills.QuickEquip();
        else FillSockets(skills, NotificationType::skill_slot_1, 6);
    }
};
const RegisterFeaturePlayer<SkillPlayer> skillPlayer;

}  // namespace
