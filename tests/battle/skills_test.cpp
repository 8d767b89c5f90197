// What skills do in a fight, and that what a skill has created disappears in time: with the skill, its hero or its target.
#include "battle/character/bullet.h"
#include "battle/fight.h"
#include "battle/skills/hero_skill.h"
#include "battle/skills/large_picture.h"
#include "battle/skills/skill_manager.h"
#include "battle/skills/skill_marcher.h"
#include "foundation/questions.h"
#include "heroes/hero_service.h"
#include "heroes/skills/skill_service.h"
#include "uikit/unlock_feature_service.h"

namespace {

SkillService& Service() { return PlayerService::Of<SkillService>(); }

// Puts skills into the first sockets, and starts the manager that casts them.
void FillSockets(const std::vector<int>& skills) {
    Asked().maxCampaignStage = [] { return 60101; };
    Singleton::Of<UnlockFeatureService>().ReloadData();
    int slot = 0;
    for (const int id : skills) {
        Service().OnEarn(id, 1);
        EXPECT_TRUE(Service().Equip(id, ++slot).IsSuccess());
    }
    SkillManager::Of().Initialize();
}

class Skills : public Fight {
protected:
    static constexpr double kHugeHealth = 1e12;
    static SkillManager& Manager() { return SkillManager::Of(); }
    // Adds a foe whom the hero aims at. Neither of them moves or attacks.
    CharacterBridge& AddOpponent(float distance = 2.4f) {
        CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = distance, .health = kHugeHealth, .attack = 0});
        foe.StopAction();
        Hero().StopAction();
        game.Play(0.5);
        EXPECT_EQ(Hero().CharacterBehaviour->Enemy.Get(), &foe);
        return foe;
    }
    SkillBase* FindRunningSkill(int skillId) {
        for (SkillBase* skill : All<SkillBase>())
            if (skill->skillId == skillId && !skill->StatusExited) return skill;  // leaves out a skill that has ended and only fades out
        return nullptr;
    }
    double Attack() { return Stat(Hero(), StatType::attack); }
    double SecondsUntil(const std::function<bool()>& holds) {
        const double began = game.Game().ScaledNow();
        EXPECT_TRUE(game.PlayUntil(holds, 60));
        return game.Game().ScaledNow() - began;
    }
};

TEST_F(Skills, EachIsWorthALittleMoreThanTheOneBefore) {
    CharacterBridge& foe = AddOpponent();
    double before = 0;
    for (int id = 101; id <= 121; ++id) {
        SCOPED_TRACE(id);
        SkillEffectDataMessage cast;
        ASSERT_TRUE(Service().TryGetSkillEffectDataMessage(id, cast));
        constexpr int kCasts = 12;  // enough to even out skills that strike at random
        const double health = Health(foe), attack = Attack();
        for (int i = 0; i < kCasts; ++i) {
            ASSERT_TRUE(Manager().CastForFree(id));
            ASSERT_TRUE(game.PlayUntil([&] { return !FindRunningSkill(id); }, 12)) << "never ends";
            game.Play(cast.effects.empty() ? 1 : 9);  // until the skill's bonus is over
        }
        double worth = (health - Health(foe)) / attack / kCasts;
        for (const EffectData& effect : cast.effects) worth += effect.effectValue * effect.effectDuration * 3;
        const double eachSecond = worth / cast.skillCooldown;
        EXPECT_NEAR(eachSecond, 0.35 * std::pow(1.2, (id - 102) / 3.0), 0.1 * eachSecond);
        EXPECT_GT(eachSecond, before);
        before = eachSecond;
    }
    EXPECT_TRUE(All<Bullet>().empty()) << "nothing stays in the air";
}

TEST_F(Skills, OfLargePicturesOneIsSeenAtATimeAndEachHasItsTurn) {
    AddOpponent();
    ASSERT_TRUE(Manager().CastForFree(114));
    game.Play(0.5);
    ASSERT_TRUE(Manager().CastForFree(118));
    std::set<int> seen;
    for (int i = 0; i < 8; ++i) {
        game.Play(0.5);
        int now = 0;
        for (const LargePicture* picture : All<LargePicture>())
            if (picture->Owner().alpha > 0.5f) ++now, seen.insert(picture->Get<SkillBase>()->skillId);
        EXPECT_EQ(now, 1) << i;
    }
    EXPECT_EQ(seen, (std::set{114, 118}));
}

TEST_F(Skills, TheRestBeginsWhenTheWorkIsDone) {
    AddOpponent();
    FillSockets({101});
    ASSERT_TRUE(game.PlayUntil([&] { return FindRunningSkill(101); }, 1));
    game.Play(2.5);
    EXPECT_NEAR(Manager().DurationLeft(101), 0.5, 0.02);
    EXPECT_EQ(Manager().CooldownLeft(101), 0);
    EXPECT_NEAR(SecondsUntil([&] { return !FindRunningSkill(101); }), 2.5, 0.05);
    EXPECT_EQ(Manager().DurationLeft(101), 0);
    EXPECT_NEAR(Manager().CooldownLeft(101), 1, 0.01);
    EXPECT_FALSE(Manager().ActiveSkill(101));
    EXPECT_NEAR(SecondsUntil([&] { return FindRunningSkill(101); }), 12, 0.1) << "5 of work and 12 of rest make 17";
}

TEST_F(Skills, ReadyOnesComeInTheOrderOfTheSocketsAndNeverTwoAtOnce) {
    AddOpponent();
    std::vector<std::pair<int64_t, int>> casts;
    Sub(&casts, MessageId::skill_active, [&](const Message& m) { casts.emplace_back(game.Game().TickNumber(), m.As<int>()); });
    FillSockets({118, 101, 106});
    game.Play(1);
    ASSERT_EQ(casts.size(), 3u);
    for (const int i : {0, 1, 2}) EXPECT_EQ(casts[static_cast<size_t>(i)].second, (std::array{118, 101, 106})[static_cast<size_t>(i)]);
    EXPECT_LT(casts[0].first, casts[1].first);
    EXPECT_LT(casts[1].first, casts[2].first);
}

TEST_F(Skills, NoneIsCastWithoutReasonAndThenNothingLeavesThePool) {
    Stage();
    FillSockets({106, 101});
    game.Play(0.5);
    EXPECT_FALSE(FindRunningSkill(106)) << "there is nobody to strike";
    EXPECT_TRUE(FindRunningSkill(101)) << "it waits for somebody";
    Hero().CharacterStatsBridge->ChangeHealth(false, BigNumber(UnitType::normal, 1e9), false);
    Pub(this, MessageId::skill_remove_all_active_object);
    Pub(this, MessageId::skill_refresh_cool_down_new_mode);
    game.Play(0.5);
    EXPECT_TRUE(All<SkillBase>().empty()) << "the hero is dead";
}

TEST_F(Skills, WhatTheDrumGivesIsGoneAfterwardsHoweverOftenItIsBeaten) {
    AddOpponent();
    const double attack = Attack();
    for (int i = 0; i < 5; ++i) {
        ASSERT_TRUE(Manager().CastForFree(104));
        game.Play(1);
        EXPECT_NEAR(Attack(), attack * 1.263, 0.01 * attack) << "it renews itself";
    }
    game.Play(8);
    EXPECT_DOUBLE_EQ(Attack(), attack);
}

TEST_F(Skills, ACastOfARelicLeavesThePlayersOwnAlone) {
    AddOpponent();
    Service().OnChangeAutoSkill(false);
    FillSockets({101});
    ASSERT_TRUE(Manager().ActiveSkill(101));
    game.Play(3);
    ASSERT_TRUE(Manager().CastForFree(101));
    EXPECT_TRUE(game.PlayUntil([&] { return All<SkillBase>().size() == 1; }, 5));
    const float rest = Manager().CooldownLeft(101);
    EXPECT_GT(rest, 0.9f);
    EXPECT_TRUE(game.PlayUntil([&] { return All<SkillBase>().empty(); }, 5));
    EXPECT_LT(Manager().CooldownLeft(101), rest) << "it went on, and did not begin anew";
}

TEST_F(Skills, ASkillThatChangesItsSocketGoesOnResting) {
    AddOpponent();
    Service().OnChangeAutoSkill(false);
    FillSockets({103, 106});
    ASSERT_TRUE(Manager().ActiveSkill(103));
    game.Play(1.3 + 5);
    const float rest = Manager().CooldownLeft(103);
    EXPECT_NEAR(rest, 6 / 11.0f, 0.02f);
    Service().UnEquip(103);
    game.Play(2);
    EXPECT_TRUE(Service().Equip(103, 5).IsSuccess());
    EXPECT_NEAR(Manager().CooldownLeft(103), rest, 0.01f) << "as when it was taken out";
    EXPECT_FALSE(Manager().ActiveSkill(103));
    Hero().CharacterEffectBridge->ActiveEffect(
        {EffectType::cooldown_all_skills, 0.5f, CalculationType::multiply_sub, EffectTarget::self, 0, 0, 0}, {EffectGiver::Relic, 1});
    EXPECT_NEAR(Manager().CooldownLeft(103), rest / 2, 0.01f);
}

// "Best ones" moves skills to other sockets. Their cooldowns go on, and a skill that is active stays active.
TEST_F(Skills, TheBestOnesKeepTheirTime) {
    AddOpponent();
    Service().OnChangeAutoSkill(false);
    FillSockets({103, 101, 106});
    ASSERT_TRUE(Manager().ActiveSkill(103));
    game.Play(1.3 + 2);
    for (const int id : {103, 106}) Service().UnEquip(id);
    EXPECT_TRUE(Service().Equip(103, 5).IsSuccess() && Service().Equip(106, 6).IsSuccess());
    ASSERT_TRUE(Manager().ActiveSkill(106));
    game.Play(1);
    const float rest = Manager().CooldownLeft(103), work = Manager().DurationLeft(106);
    Service().QuickEquip();  // now the sockets hold the skills 106, 103 and 101
    EXPECT_EQ(Service().GetSkillInSlot(1), 106);
    EXPECT_NEAR(Manager().CooldownLeft(103), rest, 0.01f);
    EXPECT_NEAR(Manager().DurationLeft(106), work, 0.01f);
    game.Play(1);
    Service().UnEquip(101);
    Service().QuickEquip();
    EXPECT_NEAR(Manager().CooldownLeft(103), rest - 1 / 11.0f, 0.02f);
    EXPECT_GT(Manager().DurationLeft(106), 0);
    EXPECT_EQ(Manager().CooldownLeft(106), 0) << "it works, and does not rest yet";
}

TEST_F(Skills, BulletsThatNeverFlewHurtNobody) {
    CharacterBridge& foe = AddOpponent();
    ASSERT_TRUE(Manager().CastForFree(102));
    game.Play(9);  // until all bullets of the skill have hit
    Hero().CharacterBehaviour->SetAttackDistance(0);
    const double health = Health(foe);
    ASSERT_TRUE(Manager().CastForFree(102));
    game.Play(1);
    EXPECT_EQ(All<Bullet>().size(), 5u);
    Pub(this, MessageId::skill_remove_all_active_object);
    EXPECT_TRUE(All<Bullet>().empty());
    EXPECT_EQ(Health(foe), health);
}

TEST_F(Skills, TheKegComesDownOnWhoStandsHigherToo) {
    for (const float height : {0.0f, 2.0f, -1.0f}) {
        CharacterBridge& foe = AddOpponent(1);
        foe.Owner().JumpTo(foe.Position() + Vec2{0, height});
        const double health = Health(foe);
        Hero().CharacterBehaviour->SetAttackDistance(10);
        ASSERT_TRUE(Manager().CastForFree(112));
        game.Play(2);
        EXPECT_LT(Health(foe), health) << height;
        foe.DeSpawnCharacter();
        Stage().Manager().aliveEnemies.clear();
    }
}

TEST_F(Skills, TheKegIsThrownAtThirtyDegrees) {
    for (const float distance : {3.0f, 6.0f}) {
        CharacterBridge& foe = AddOpponent(distance);
        Hero().CharacterBehaviour->SetAttackDistance(10);
        ASSERT_TRUE(Manager().CastForFree(112));
        ASSERT_TRUE(game.PlayUntil([&] { return All<Bullet>().size() == 1; }, 1));
        const Object& keg = All<Bullet>()[0]->Owner();
        const Vec2 start = Hero().HitPosition();
        game.Play(0.05);
        const Vec2 way = keg.Position() - start;
        EXPECT_NEAR(std::atan2(way.y, way.x) * 57.3, 30, 5) << distance;
        foe.DeSpawnCharacter();
        Stage().Manager().aliveEnemies.clear();
        game.Play(3);
    }
}

TEST_F(Skills, NothingGoesOnWithoutTheHero) {
    AddOpponent();
    for (int id = 101; id <= 121; ++id) ASSERT_TRUE(Manager().CastForFree(id));
    game.Play(0.3);
    ASSERT_TRUE(FindRunningSkill(114)) << "the dragon has only just come";
    Hero().DeSpawnCharacter();
    game.Play(0.1);
    EXPECT_TRUE(All<SkillBase>().empty());
}

TEST_F(Skills, TheDragonRestsOnceItHasFlownAway) {
    AddOpponent();
    double exit = 0;
    Sub(&exit, MessageId::skill_exit, [&](const Message&) { exit = game.Game().ScaledNow(); });
    const double began = game.Game().ScaledNow();
    FillSockets({114});
    game.Play(7);
    EXPECT_GT(exit - began, 4.2);
    EXPECT_LT(exit - began, 6);
}

// ---------------------------------------------------------------- the heroes' own

class HeroSkills : public Skills {
protected:
    HeroSkillController& OwnSkill() { return *Hero().Owner().Get<HeroSkillController>(); }
    void SetHero(int heroId, int level = 5) {
        PlayerService::Of<HeroService>().OnEarnNewHero(heroId);
        PlayerService::Of<HeroService>().CheatLevelHero(heroId, level);
        Stage().SetHero(heroId);
    }
};

TEST_F(HeroSkills, EachStrikesAndEnds) {
    for (const auto& [heroId, row] : Player::HeroConfigData::Load().heroSkillConfigMap) {
        SCOPED_TRACE(heroId);
        SetHero(heroId, 1);
        CharacterBridge& foe = AddOpponent();
        Hero().CharacterStateController->characterActions.freeze.value = false;
        double strongest = 0;
        foe.CharacterDamageBridge->OnTakenDamageAction.Add(
            &strongest, [&](const DamageTransfer& hit) { strongest = std::max(strongest, hit.damageStat.GetValueInDouble() / Attack()); });
        ASSERT_TRUE(OwnSkill().ActiveSkill());
        if (heroId == 102) EXPECT_TRUE(Hero().CharacterDamageBridge->TakeDamage({BigNumber::One(), false, &foe, &Hero(), {}}));
        EXPECT_TRUE(game.PlayUntil([&] { return All<SkillBase>().empty(); }, 10)) << "never ends";
        game.Play(3);
        EXPECT_GT(strongest, 4);
        EXPECT_TRUE(All<SkillMarcher>().empty());
        foe.CharacterDamageBridge->OnTakenDamageAction.Remove(&strongest);
        foe.DeSpawnCharacter();
        Stage().Manager().aliveEnemies.clear();
    }
}

TEST_F(HeroSkills, ComesByItselfFromTheFifthLevelOn) {
    AddOpponent();
    game.Play(2);
    EXPECT_TRUE(All<SkillBase>().empty());
    PlayerService::Of<HeroService>().CheatLevelHero(101, 5);
    Pub(this, MessageId::hero_enhance_level_success);
    game.Play(0.5);
    EXPECT_TRUE(FindRunningSkill(101));
    SetHero(106);
    AddOpponent();
    EXPECT_TRUE(game.PlayUntil([&] { return FindRunningSkill(106); }, 1)) << "another hero brings his at once";
}

TEST_F(HeroSkills, RestsAsLongAsTheBonusesOfTheMomentSay) {
    std::vector<double> casts;
    Sub(&casts, MessageId::hero_skill_exit, [&](const Message&) { casts.push_back(game.Game().ScaledNow()); });
    SetHero(107);
    AddOpponent();
    game.Play(13);
    const EffectList faster{{EffectType::all_skills_cooldown_change, 0.5f, CalculationType::add, EffectTarget::hero, -1, 0, 0}};
    EffectService::SetSource(EffectSource::RELIC, [&]() -> const EffectList& { return faster; });
    Pub(this, MessageId::relic_enhance_success);
    game.Play(20);
    ASSERT_GE(casts.size(), 4u);
    EXPECT_NEAR(casts[1] - casts[0], 12, 0.3);
    EXPECT_NEAR(casts[3] - casts[2], 6, 0.3) << "the cast after the bonus came";
}

// The clips of the hero's blow and of his skill have the same event. In the skill's clip it must not set off the usual shots, too.
TEST_F(HeroSkills, ASkillIsNoVolley) {
    for (const int heroId : {109, 111}) {
        SetHero(heroId, 1);
        CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.distance = 2.4f, .health = kHugeHealth, .attack = 0});
        game.Play(1);
        int blows = 0, bombs = 0;
        foe.CharacterDamageBridge->OnTakenDamageAction.Add(&blows, [&](const DamageTransfer& hit) {
            const double share = hit.damageStat.GetValueInDouble() / Attack();
            ++(share > 2 ? bombs : blows);
        });
        ASSERT_TRUE(OwnSkill().ActiveSkill());
        game.Play(3);
        foe.CharacterDamageBridge->OnTakenDamageAction.Remove(&blows);
        EXPECT_EQ(bombs, 1) << heroId;
        EXPECT_LE(blows, 7) << heroId;
        foe.DeSpawnCharacter();
        Stage().Manager().aliveEnemies.clear();
    }
}

TEST_F(HeroSkills, ThornsAndMarksNeverReachANextLife) {
    SetHero(102, 1);
    CharacterBridge& foe = AddOpponent();
    ASSERT_TRUE(OwnSkill().ActiveSkill());
    const DamageTransfer late{BigNumber::One(), false, &foe, &Hero(), {}};
    foe.DeSpawnCharacter();
    Stage().Manager().aliveEnemies.clear();
    CharacterBridge& next = AddOpponent();
    ASSERT_EQ(&next, &foe) << "the pool gives the same one again";
    EXPECT_TRUE(Hero().CharacterDamageBridge->TakeDamage(late));
    EXPECT_EQ(Health(next), kHugeHealth);
    game.Play(8);
    EXPECT_TRUE(Hero().CharacterDamageBridge->TakeDamage({BigNumber::One(), false, &next, &Hero(), {}}));
    EXPECT_EQ(Health(next), kHugeHealth) << "the thorns have gone with their cast";
}

TEST_F(HeroSkills, WhatAHeroHasSentOutLeavesWithHim) {
    SetHero(105, 1);
    CharacterBridge& foe = AddOpponent();
    ASSERT_TRUE(OwnSkill().ActiveSkill());
    EXPECT_TRUE(All<SkillBase>().empty()) << "it ends in its first step";
    game.Play(0.1);
    EXPECT_EQ(All<SkillMarcher>().size(), 3u);
    SetHero(101, 1);
    Hero().StopAction();
    EXPECT_TRUE(All<SkillMarcher>().empty());
    game.Play(3);
    EXPECT_EQ(Health(foe), kHugeHealth);
}

// ---------------------------------------------------------------- the same everywhere

std::vector<std::string> RecordFight(double speed, double frame) {
    GameTest game;
    Arena arena(game.Game());
    FillSockets({101, 105, 110, 114, 118, 120});
    std::vector<std::string> story;
    Sub(&story, MessageId::character_health_change, [&](const Message& m) {
        story.push_back(std::to_string(game.Game().TickNumber()) + " " + std::to_string(m.As<HealthBarChangeMessage>().InstanceId) + " " +
                        m.As<HealthBarChangeMessage>().CurrentHealthValueValue);
    });
    for (int i = 0; i < 6; ++i)
        arena.AddFoe(static_cast<EnemyType>(i), {.distance = 4 + static_cast<float>(i), .health = 2000, .attack = 2});
    game.Game().SetSpeed(speed);
    for (double t = 0; t < 20 / speed; t += frame) game.Step(frame);
    return story;
}

TEST(SkillSpeed, TheFightIsTheSameAtDoubleSpeedAndInLongFrames) {
    auto once = RecordFight(1, 1 / 60.0);
    EXPECT_GT(once.size(), 200u);
    for (auto other : {RecordFight(2, 1 / 60.0), RecordFight(1, 0.1)}) {
        const size_t both = std::min(once.size(), other.size());
        EXPECT_GT(both, once.size() * 9 / 10);
        EXPECT_EQ(std::vector(once.begin(), once.begin() + static_cast<ptrdiff_t>(both)),
            std::vector(other.begin(), other.begin() + static_cast<ptrdiff_t>(both)));
    }
}

}  // namespace
