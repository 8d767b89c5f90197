#include "bonuses.h"
#include "engine/sound.h"
#include "engine/templates.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/skills/skill_config_data.h"
#include "support/game_test.h"

TEST(Assets, EverySkillHasItsPicturesItsTextsAndABonusThatCounts) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& skills = Skill::SkillConfigData::Load();
    float before = 0;
    for (const int id : skills.GetAllSkillId()) {
        SCOPED_TRACE(id);
        EXPECT_TRUE(LoadSpriteService::LoadSkillIconSquare(id) && LoadSpriteService::LoadSkillIconCircle(id));
        EXPECT_TRUE(LocalizeService::Has("skill_name_" + std::to_string(id)) && LocalizeService::Has("skill_" + std::to_string(id)));
        EXPECT_TRUE(game.Game().GetTemplates().Has("skill_" + std::to_string(id))) << "what it does on the stage: assets/objects";
        EXPECT_TRUE(game.Game().GetSound().Has("skill_" + std::to_string(id - 100))) << "assets/sounds";
        const auto owned = skills.GetSkillOwnedEffect(id, 1);
        ExpectEveryBonusCounts(EffectSource::SKILL, "skill " + std::to_string(id), owned);
        EXPECT_GT(owned.at(0).effectValue, before) << "who fuses gains nothing";
        before = owned.at(0).effectValue;
    }
}
