#include "economy/effect_base.h"

#include "economy/stat_calculator.h"
#include "economy_test.h"

using enum CalculationType;
using enum EffectSource;

// Some arrays have a place for each member of an enum. Their lengths are constants that have to be changed by hand together with the enum.
TEST(Effects, HaveRoomForEveryStatAndEverySource) {
    EXPECT_EQ(engine::EnumMembers<StatType>().size(), STAT_TYPE_COUNT);
    EXPECT_EQ(engine::EnumMembers<EnhanceStatType>().size(), ENHANCE_STAT_TYPE_COUNT);
    EXPECT_EQ(engine::EnumMembers<EffectSource>().size(), EFFECT_SOURCE_COUNT);
}

TEST(Effects, ChangeANumberInTheirOrder) {
    const struct {
        const char* what;
        std::vector<std::pair<CalculationType, float>> effects;
        float base, expected;
    } cases[] = {
        {"nothing", {}, 1000, 1000},
        {"ten and ten are twenty per cent", {{multiply_add, 0.1f}, {multiply_add, 0.1f}}, 1000, 1200},
        {"the factor before the percentage", {{multiply_add, 0.5f}, {multiply_percent, 2}}, 1000, 3000},
        {"the sum before the percentage", {{multiply_add, 0.5f}, {add, 100}}, 1000, 1650},
        {"never below zero", {{multiply_sub, 1.5f}}, 1000, 0},
        {"a factor of nothing", {{multiply_percent, 0}}, 1000, 0},
    };
    for (const auto& c : cases) {
        EffectSums sums;
        for (const auto& [calculation, value] : c.effects) sums.Add(calculation, value);
        EXPECT_FLOAT_EQ(EffectHelper::CalculateEffectValue(c.base, sums), c.expected) << c.what;
        EXPECT_NEAR(EffectHelper::CalculateEffectValue(BigNumber(UnitType::normal, c.base), sums).GetValueInDouble(), c.expected, 0.01)
            << c.what;
    }
    EXPECT_FLOAT_EQ(EffectHelper::CalculateEffectValue(10.0f, sub, 15.0f), -5);
}

// Two clouds of glue slow a foe. When one is gone, the other still does.
TEST(Effects, TakenBackLeaveTheOthers) {
    EffectSums speed(multiply_add, -0.3f);
    speed.Add(multiply_add, -0.2f);
    speed.Remove(multiply_add, -0.3f);
    EXPECT_FLOAT_EQ(EffectHelper::CalculateEffectValue(100.0f, speed), 80);
    speed.Remove(multiply_add, -0.2f);
    EXPECT_TRUE(speed.IsEmpty());
}

TEST(Effects, OfOneKindBecomeOne) {
    EffectDataSave first;
    first.InitData({EffectType::stat_change, 0.1f, multiply_add, EffectTarget::self, 5, 1, 4});
    EffectDataSave second = first, other = first;
    second.EffectCalculation = add;
    second.EffectValue = 5;
    other.EffectTargetId = 2;
    const auto combined = EffectHelper::CombineEffects(std::vector{first, other, second});
    ASSERT_EQ(combined.size(), 2u);
    EXPECT_FLOAT_EQ(combined[0].EffectValue, 5.1f);
    EXPECT_EQ(combined[0].EffectCalculation, multiply_add);
    EXPECT_EQ(combined[0].EffectDuration, 0);
}

namespace {
struct TickingEffect : EffectBase {
    ::EffectType EffectType() const override { return ::EffectType::regen_health; }
    void OnIntervalTrigger() override {
        log += '!';
        if (endsAtTrigger) ExitStatus();
    }
    void OnEnterStatus() override { log += '('; }
    void OnExitStatus() override { log += ')'; }
    std::string log;
    bool endsAtTrigger = false;
    std::string Run(float duration, float interval, int updates) {
        InitData({::EffectType::regen_health, 1, add, EffectTarget::self, duration, interval, 0}, nullptr);
        EnterStatus();
        for (int i = 0; i < updates; ++i) {
            log += '.';
            OnUpdate(0.25f);
        }
        return log;
    }
};
}  // namespace

TEST(Effects, KeepTheirTime) {
    EXPECT_EQ(TickingEffect().Run(0, 0, 2), "(.).") << "no time at all ends at the first step";
    EXPECT_EQ(TickingEffect().Run(1, 0, 6), "(....)..");
    EXPECT_EQ(TickingEffect().Run(EffectConstant::DURATION_ENDLESS, 0.5f, 7), "(...!...!.") << "every third quarter of a second";
    TickingEffect deadly;
    deadly.endsAtTrigger = true;
    EXPECT_EQ(deadly.Run(0.75f, 0.5f, 4), "(...!).") << "ends once, though its time was up in the same step";
}

using StatNumbers = EconomyTest;

TEST_F(StatNumbers, SourcesMultiplyAndTheirOwnBonusesAdd) {
    using namespace StatCalculator;
    SetEffects(WEAPON, {StatBonus(StatType::attack, 0.1f), StatBonus(StatType::attack, 0.1f)});
    EXPECT_FLOAT_EQ(CalculateAttackBuff(), 1.2f);
    SetEffects(RELIC, {StatBonus(StatType::attack, 0.1f), StatBonus(StatType::health, 0.5f)});
    EXPECT_FLOAT_EQ(CalculateAttackBuff(), 1.2f * 1.1f);
    SetEffects(WEAPON, {});
    EXPECT_FLOAT_EQ(CalculateAttackBuff(), 1.1f) << "what is taken off leaves nothing behind";
    EXPECT_FLOAT_EQ(CalculateHealthBuff(), 1.5f);
    SetEffects(SKILL, {StatBonus(StatType::health, 0.5f)});
    EXPECT_FLOAT_EQ(CalculateHealthBuff(), 1.5f) << "skills bring no health";
}

TEST_F(StatNumbers, WithoutAnyBonusEverythingIsPlain) {
    using namespace StatCalculator;
    const std::vector<PetType> owls{PetType::owl};
    const struct {
        const char* what;
        float value, expected;
    } cases[] = {
        {"attack", CalculateAttackBuff(), 1},
        {"attack speed", CalculateAttackSpeedBuff(), 0},
        {"skills", CalculateAllSkillDamage(), 1},
        {"cooldown", CalculateAllSkillCooldownReduction(10), 10},
        {"reach", CalculateAttackRangeBuff(400), 401},
        {"gold", CalculateCampaignGoldEarn(), 1},
        {"enemies' speed", CalculateEnemyMoveSpeed(2), 2},
        {"boss time", CalculateBossTimeBuff(30), 30},
        {"pets", CalculatePetTypeAttackBuff(owls), 1},
        {"experience", CalculateHeroExpAcquisition(50), 50},
    };
    for (const auto& c : cases) EXPECT_FLOAT_EQ(c.value, c.expected) << c.what;
}

TEST_F(StatNumbers, EachRuleHasItsOwnSum) {
    using namespace StatCalculator;
    using enum EffectType;
    SetEffects(RING, {Bonus(all_skills_cooldown_change, 0.5f), Bonus(campaign_gold_earn, 0.5f), Bonus(skill_damage_change, 1, 105)});
    SetEffects(BLESSING, {Bonus(all_skills_cooldown_change, 0.4f), Bonus(campaign_gold_earn, 0.5f)});
    SetEffects(MASTERY, {Bonus(move_speed, 0.1f, 0, EffectTarget::enemy)});
    SetEffects(ZODIAC, {Bonus(pet_type_attack_change, 0.2f, static_cast<int>(PetType::owl)),
                           Bonus(pet_type_attack_change, 0.3f, static_cast<int>(PetType::fox))});
    EXPECT_FLOAT_EQ(CalculateAllSkillCooldownReduction(), 0.8f) << "no more than that";
    EXPECT_FLOAT_EQ(CalculateCampaignGoldEarn(), 2) << "the ring's share is added, not multiplied";
    EXPECT_FLOAT_EQ(CalculateSkillBuffId(10, 105), 20);
    EXPECT_FLOAT_EQ(CalculateSkillBuffId(10, 106), 10);
    EXPECT_FLOAT_EQ(CalculateEnemyMoveSpeed(2), 1.8f);
    EXPECT_FLOAT_EQ(CalculatePetTypeAttackBuff(std::vector{PetType::owl, PetType::fox}), 1.5f);
    EXPECT_FLOAT_EQ(CalculatePetTypeAttackBuff(std::vector{PetType::bat}), 1);
}

TEST_F(StatNumbers, AChangedSourceIsReadBeforeItIsTold) {
    EffectList traits{StatBonus(StatType::attack, 0.5f)};
    EffectService::SetSource(TRAIT, [&] { return traits; });
    auto& service = PlayerService::Of<EffectService>();
    float seen = 0;
    const auto changes = CountMessages(MessageId::effect_passive_changed);
    Sub(this, MessageId::effect_passive_changed, [&](const Message&) { seen = StatCalculator::CalculateAttackBuff(); });
    Pub(this, MessageId::trait_buff_change);
    EXPECT_FLOAT_EQ(seen, 1.5f);
    EXPECT_EQ(*changes, 2) << "traits, then what they do together";
    size_t all = 0;
    for (int source = 0; source < EFFECT_SOURCE_COUNT; ++source)
        if (const EffectList* effects = service.AllEffects[static_cast<EffectSource>(source)])
            all += static_cast<size_t>(std::ranges::count(*effects, EffectType::stat_change, &EffectData::effectType));
    EXPECT_EQ(service.GetEffectData(EffectType::stat_change).size(), all);
    EXPECT_TRUE(service.GetEffectData(EffectTarget::enemy, EffectType::stat_change).empty());
}

// When the player chooses another copy of his game, its features read it one after the other. The bonuses are summed up once, after the last one.
TEST_F(StatNumbers, AnotherCopyOfThePlayerBringsItsOwnBonuses) {
    EffectList relics{StatBonus(StatType::attack, 0.5f)};
    EffectService::SetSource(RELIC, [&] { return relics; });
    PlayerStats();
    const auto updates = CountMessages(MessageId::player_stat_change);
    Pub(this, MessageId::select_snapshot_finish);
    relics[0].effectValue = 1;
    _game.Step(0.1);
    _game.Step(0.1);
    EXPECT_FLOAT_EQ(StatCalculator::CalculateAttackBuff(), 2);
    EXPECT_EQ(*updates, 1);
}

TEST_F(StatNumbers, BonusesAreDescribed) {
    EXPECT_EQ(StatBonus(StatType::attack, 0.05f).GetDescription(), "Attack +5%");
    EXPECT_EQ(EffectData(EffectType::stat_change, 0.05f, add, EffectTarget::hero, -1, 0, static_cast<int>(StatType::critical_chance))
                  .GetDescription(),
        "Critical chance +5%");
    EXPECT_EQ(
        EffectData(EffectType::regen_health, 12.5f, add, EffectTarget::self, 5, 0.5f, 0).GetDescription(), "Health +12.5 every 0.5 s");
    Stats stats;
    stats.AddStat(StatType::attack, ToBigNumber(0.1f));
    stats.AddStat(StatType::health, ToBigNumber(0.05f));
    stats.AddStat(StatType::attack, ToBigNumber(0.1f));
    EXPECT_EQ(stats.GetStatDetailInTextWithColor(), "Attack <color=#FFEB04>+20%</color>\nHealth <color=#FFEB04>+5%</color>");
    EXPECT_EQ(Stats().GetStatDetailInTextWithColor(), "");
}
