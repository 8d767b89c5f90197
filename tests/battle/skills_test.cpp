// What the skills do to a fight, and that nothing of a cast outlives what it belongs to.
#include "battle/fight.h"
#include "battle/skills/hero_skill.h"
#include "battle/skills/skill_base.h"
#include "battle/skills/skill_manager.h"
#include "heroes/hero_service.h"
#include "heroes/skills/skill_service.h"

namespace {

class Skills : public Fight {
protected:
    static constexpr double kTough = 1e12;
    SkillManager& Manager() { return SkillManager::Of(); }
    // Both stand where they are and strike nobody; the hero knows his enemy.
    CharacterBridge& Opponents(float distance = 2.4f) {
        CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = distance, .health = kTough, .attack = 0});
        foe.StopAction();
        Hero().StopAction();
        game.Play(0.5);
        EXPECT_EQ(Hero().CharacterBehaviour->Enemy.Get(), &foe);
        return foe;
    }
    SkillBase* Running(int skillId) {
        for (SkillBase* skill : All<SkillBase>())
            if (skill->skillId == skillId) return skill;
        return nullptr;
    }
    double Attack() { return Stat(Hero(), StatType::attack); }
    void Fill(std::vector<int> skills) {
        PlayerService::SetIsCheating(true);  // every socket is open
        auto& service = PlayerService::Of<SkillService>();
        for (size_t i = 0; i < skills.size(); ++i) {
            service.OnEarnSkill(skills[i], 1);
            EXPECT_EQ(service.EquipSkill(skills[i], static_cast<int>(i) + 1), LogicCode::SUCCESS);
        }
    }
};

TEST_F(Skills, EachIsWorthALittleMoreThanTheOneBefore) {
    CharacterBridge& foe = Opponents();
    double before = 0;
    for (int id = 101; id <= 121; ++id) {
        SCOPED_TRACE(id);
        SkillEffectDataMessage cast;
        ASSERT_TRUE(PlayerService::Of<SkillService>().TryGetSkillEffectDataMessage(id, cast));
        constexpr int kCasts = 12;
        const double health = Health(foe), attack = Attack();
        for (int i = 0; i < kCasts; ++i) {
            ASSERT_TRUE(Manager().CastForFree(id));
            ASSERT_TRUE(game.PlayUntil([&] { return !Running(id); }, 12)) << "never ends";
            game.Play(cast.effects.empty() ? 1 : 9);  // what it gives is over
        }
        double worth = (health - Health(foe)) / attack / kCasts;
        for (const EffectData& effect : cast.effects) worth += effect.effectValue * effect.effectDuration * 3;
        const double eachSecond = worth / cast.skillCooldown;
        std::printf("%d hits for %.2f a second, %.1f times\n", id, eachSecond, cast.skillDamage > 0 ? (health - Health(foe)) / attack / kCasts / cast.skillDamage : 0);
        EXPECT_NEAR(eachSecond, 0.35 * std::pow(1.2, (id - 102) / 3.0), 0.12 * eachSecond);
        EXPECT_GT(eachSecond, before * 0.95);
        before = eachSecond;
    }
}

}  // namespace
