// Bonuses that change a fighter's stats during a fight: how they add up, and that the old stats come back when they end.
#include "battle/character/effect_kinds.h"
#include "battle/fight.h"
#include "battle/hero/player_bridges.h"

namespace {

constexpr EffectGiver kRun{EffectGiver::Run, 1};  // a run through a dungeon

EffectData TimedEffect(float seconds, EffectType type, float value, CalculationType calculation = CalculationType::multiply_add,
    StatType stat = StatType::none, float interval = 0) {
    return {type, value, calculation, EffectTarget::self, seconds, interval, static_cast<int>(stat)};
}

TEST_F(Fight, AnEffectThatBeginsAgainCountsOnce) {
    CharacterEffectBridge& effects = *Hero().CharacterEffectBridge;
    const double attack = Stat(Hero(), StatType::attack);
    const EffectData stronger = TimedEffect(2, EffectType::stat_change, 0.5f, CalculationType::multiply_add, StatType::attack);
    effects.ActiveEffect(stronger, {EffectGiver::Skill, 106});
    game.Play(1);
    effects.ActiveEffect(stronger, {EffectGiver::Skill, 106});
    EXPECT_NEAR(Stat(Hero(), StatType::attack), 1.5 * attack, 0.01);
    effects.ActiveEffect(stronger, {EffectGiver::HeroSkill, 106});  // another giver
    EXPECT_NEAR(Stat(Hero(), StatType::attack), 2 * attack, 0.01);
    game.Play(1.5);
    EXPECT_NEAR(Stat(Hero(), StatType::attack), 2 * attack, 0.01) << "the clock began anew";
    game.Play(1);
    EXPECT_NEAR(Stat(Hero(), StatType::attack), attack, 0.01);
    EXPECT_EQ(effects.Count(), 0);
}

TEST_F(Fight, EffectsOfOneGiverOnDifferentThingsRunSideBySide) {
    CharacterEffectBridge& effects = *Hero().CharacterEffectBridge;
    const double attack = Stat(Hero(), StatType::attack), health = Stat(Hero(), StatType::health);
    const EffectData list[] = {TimedEffect(-1, EffectType::stat_change, 0.1f, CalculationType::multiply_add, StatType::attack),
        TimedEffect(-1, EffectType::stat_change, 0.2f, CalculationType::multiply_add, StatType::health),
        TimedEffect(-1, EffectType::stat_change, 0.3f, CalculationType::multiply_add, StatType::attack),
        TimedEffect(-1, EffectType::stat_change, 5, CalculationType::add, StatType::attack)};
    effects.AddEffects(list, kRun);
    EXPECT_NEAR(Stat(Hero(), StatType::attack), 1.4 * (attack + 5), 0.01);
    EXPECT_NEAR(Stat(Hero(), StatType::health), 1.2 * health, 0.01);
    effects.RemoveEffect(EffectType::stat_change, kRun);
    EXPECT_NEAR(Stat(Hero(), StatType::attack), attack, 0.01);
    EXPECT_NEAR(Stat(Hero(), StatType::health), health, 0.01);
}

TEST_F(Fight, WhatAnIntervalAddedIsAllTakenBack) {
    const float speed = Hero().CharacterStateController->MoveSpeed, range = Hero().CharacterBehaviour->AttackDistance;
    auto* damage = Hero().GetCharacterDamageBridge<PlayerDamageBridge>();
    Hero().CharacterEffectBridge->ActiveEffect(
        TimedEffect(2, EffectType::move_speed, 0.1f, CalculationType::multiply_add, StatType::none, 0.5f), kRun);
    Hero().CharacterEffectBridge->ActiveEffect(
        TimedEffect(2, EffectType::attack_range, 1.1f, CalculationType::multiply_percent, StatType::none, 0.5f), kRun);
    Hero().CharacterEffectBridge->ActiveEffect(
        TimedEffect(2, EffectType::hero_dodge, 0.4f, CalculationType::add, StatType::none, 0.5f), kRun);
    game.Play(1.8);
    EXPECT_NEAR(Hero().CharacterStateController->MoveSpeed, 1.4f * speed, 0.01f);
    EXPECT_FLOAT_EQ(damage->DodgePercent, HeroConstant::HERO_DODGE_MAX);
    game.Play(1);
    EXPECT_FLOAT_EQ(Hero().CharacterStateController->MoveSpeed, speed);
    EXPECT_FLOAT_EQ(Hero().CharacterBehaviour->AttackDistance, range);
    EXPECT_FLOAT_EQ(damage->DodgePercent, 0);
}

TEST_F(Fight, LastingAndRunningBonusesHoldTogether) {
    CharacterBridge& foe = Stage().AddFoe(EnemyType::e1, {.health = 100, .attack = 10});
    const EffectData weaker = TimedEffect(-1, EffectType::stat_change, 0.5f, CalculationType::multiply_sub, StatType::attack);
    const double attack = Stat(Hero(), StatType::attack);
    Hero().CharacterEffectBridge->ActiveEffect(weaker, kRun);
    SetBonuses({LastingStatBonus(StatType::attack, -0.2f, EffectTarget::enemy, CalculationType::multiply_add),
        LastingStatBonus(StatType::attack, 0.2f, EffectTarget::enemy, CalculationType::multiply_sub),
        LastingStatBonus(StatType::attack, 1)});
    EXPECT_NEAR(Stat(Hero(), StatType::attack), attack * 2 * 0.5, 0.01) << "a change of the lasting ones keeps those that run";
    EXPECT_NEAR(Stat(foe, StatType::attack), 8, 0.01);
    foe.CharacterEffectBridge->ActiveEffect(weaker, kRun);
    EXPECT_NEAR(Stat(foe, StatType::attack), 4, 0.01) << "and the other way round";
}

TEST_F(Fight, WhoLeavesTheStageTakesNoEffectsAlong) {
    const double attack = Stat(Hero(), StatType::attack);
    CharacterBridge& hero = Hero();
    hero.CharacterEffectBridge->ActiveEffect(
        TimedEffect(60, EffectType::stat_change, 1, CalculationType::multiply_add, StatType::attack), kRun);
    hero.CharacterEffectBridge->ActiveEffect(TimedEffect(60, EffectType::hero_dodge, 0.5f, CalculationType::add), kRun);
    hero.DeSpawnCharacter();
    EXPECT_EQ(hero.CharacterEffectBridge->Count(), 0);
    Stage().SetHero(101);
    EXPECT_EQ(&Hero(), &hero);
    EXPECT_NEAR(Stat(Hero(), StatType::attack), attack, 0.01);
    EXPECT_FLOAT_EQ(Hero().GetCharacterDamageBridge<PlayerDamageBridge>()->DodgePercent, 0);
}

// At every boss and every stage the hero starts anew, without effects: whoever has given him lasting ones has to give them again.
TEST_F(Fight, WhoGivesTheHeroLastingEffectsHearsOfEachNewLife) {
    const double attack = Stat(Hero(), StatType::attack);
    const EffectData lasting[] = {TimedEffect(-1, EffectType::stat_change, 1, CalculationType::multiply_add, StatType::attack)};
    const auto giving = Sub(this, HeroLifeMessage::Begins,
        [&](const Message& m) { m.As<CharacterBridge*>()->CharacterEffectBridge->AddEffects(lasting, kRun); });
    for (int life = 0; life < 2; ++life) {
        Hero().ReloadData();
        EXPECT_NEAR(Stat(Hero(), StatType::attack), 2 * attack, 0.01);
    }
    Stage().AddFoe(EnemyType::e1);
    Stage().SetHero(102);
    EXPECT_NEAR(Stat(Hero(), StatType::attack), 2 * attack, 0.01);
}

TEST_F(Fight, TheGlowOfAnUpgradeIsNotSeenAgainWhenTheHeroComesBack) {
    const auto& glow = Hero().GetCharacterStatsBridge<PlayerStatsBridge>()->enhanceEffect;
    Pub(this, MessageId::player_stat_enhance_success, PlayerStatEnhanceMessage{EnhanceStatType::ATTACK_1, BigNumber::One()});
    EXPECT_TRUE(glow->IsActive());
    Stage().SetHero(101);
    EXPECT_FALSE(glow->IsActive());
}

TEST_F(Fight, MasteredAttackCountsFromTheMomentItIsBought) {
    const double before = Stat(Hero(), StatType::attack);
    PlayerService::Of<PlayerStatsService>().CheatStatLevel(EnhanceStatType::ADVANCE_ATK, 100);
    EXPECT_NEAR(Stat(Hero(), StatType::attack), 2 * before, 0.01 * before);
}

TEST_F(Fight, ABonusOnHealthKeepsItsShare) {
    Hero().StopAction();
    const double full = Health(Hero());
    Hero().CharacterStatsBridge->ChangeHealthByPercent(0.37f);
    SetBonuses({LastingStatBonus(StatType::health, 1)});
    EXPECT_NEAR(Health(Hero()), 2 * full * 0.37, 0.01 * full);
    EXPECT_FLOAT_EQ(Hero().CharacterStatsBridge->GetCurrentHealthPercent(), 0.37f);
}

// Some effects work in other features, which learn from a message that such an effect begins or ends.
TEST_F(Fight, EffectsTellWhoHasToTakePart) {
    std::vector<std::string> told;
    const auto hear = [&]<class T>(MessageId id, T) {
        Sub(&told, id, [&told, id](const Message& m) {
            const T& change = m.As<T>();
            bool active = false;
            if constexpr (requires { change.isActive; }) active = change.isActive;
            else active = change.IsActive;
            told.push_back(std::string(engine::EnumName(id)) + (active ? " on" : " off"));
        });
    };
    hear(MessageId::effect_campaign_gold_earn_active, EffectCampaignGoldEarnMessage());
    hear(MessageId::effect_pet_stat_change_active, EffectPetStatChangeMessage());
    hear(MessageId::effect_pet_type_attack_speed_active, EffectPetTypeAttackSpeedChangeMessage());
    hear(MessageId::effect_pet_type_stat_change_active, EffectPetTypeStatChangeMessage());
    Sub(&told, MessageId::effect_cooldown_skill_effect_active,
        [&](const Message& m) { told.emplace_back(engine::EnumName(m.As<EffectData>().effectType)); });
    for (const auto& member : engine::EnumMembers<EffectType>()) {
        Hero().CharacterEffectBridge->ActiveEffect(
            TimedEffect(60, static_cast<EffectType>(member.value), 0.1f, CalculationType::add, StatType::attack), kRun);
        Hero().CharacterEffectBridge->RemoveAllEffect();
    }
    EXPECT_EQ(told, (std::vector<std::string>{"effect_pet_stat_change_active on", "effect_pet_stat_change_active off",
                        "cooldown_all_skills", "effect_campaign_gold_earn_active on", "effect_campaign_gold_earn_active off",
                        "cooldown_longest_skill", "effect_pet_type_attack_speed_active on", "effect_pet_type_attack_speed_active off",
                        "effect_pet_type_stat_change_active on", "effect_pet_type_stat_change_active off"}));
}

}  // namespace
