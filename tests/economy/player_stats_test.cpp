#include "economy_test.h"

using Stat = EnhanceStatType;

class Upgrades : public EconomyTest {
protected:
    int Buy(Stat line, int levels) {  // returns how many levels were bought
        int bought = -1;
        PlayerStats().OnStatEnhance(line, PlayerStats().GetHeroUpgradeStatsCsv(line).maxLevel, levels, bought);
        return bought;
    }
    static BigNumber Price(Stat line, int levels) {  // of the next levels together
        const auto costs = Player::LoadEnhanceCosts();
        BigNumber sum;
        const int level = PlayerStats().GetEnhanceStatLevel(line);
        for (int i = 0; i < levels; ++i) sum = sum + costs[static_cast<size_t>(line)]->GetCost(level + i);
        return sum;
    }
};

TEST_F(Upgrades, GoldForSevenOfTenBuysSevenAndLeavesTheRest) {
    const BigNumber price = Price(Stat::ATTACK_1, 7);
    Money().SetMoney(MoneyType::gold, price + ToBigNumber(3));
    const BigNumber attack = PlayerStats().GetPlayerStat(StatType::attack), power = PlayerStats().Power;
    EXPECT_EQ(Buy(Stat::ATTACK_1, 10), 7);
    EXPECT_EQ(PlayerStats().GetEnhanceStatLevel(Stat::ATTACK_1), 8);
    EXPECT_EQ(Money().GetMoney(MoneyType::gold), ToBigNumber(3));
    EXPECT_GT(PlayerStats().GetPlayerStat(StatType::attack), attack);
    EXPECT_GT(PlayerStats().Power, power);
    EXPECT_EQ(Buy(Stat::ATTACK_1, 10), 0) << "nothing left to buy with";
    EXPECT_EQ(Money().GetMoney(MoneyType::gold), ToBigNumber(3));
}

TEST_F(Upgrades, AFullLineSaysSoOnceAndSellsNoMore) {
    const int last = PlayerStats().GetHeroUpgradeStatsCsv(Stat::ATTACK_SPEED).maxLevel;
    PlayerStats().CheatStatLevel(Stat::ATTACK_SPEED, last - 1);
    Money().SetMoney(MoneyType::gold, BigNumber(UnitType::Z, 1));
    const auto full = CountMessages(MessageId::player_stat_reach_max_level);
    EXPECT_EQ(Buy(Stat::ATTACK_SPEED, 10), 1);
    EXPECT_EQ(Buy(Stat::ATTACK_SPEED, 10), 0);
    EXPECT_EQ(*full, 1);
    EXPECT_EQ(PlayerStats().GetEnhanceStatLevel(Stat::ATTACK_SPEED), last);
}

TEST_F(Upgrades, EveryLevelOfAnOpenLineIsSeenOnItsCard) {
    Money().SetMoney(MoneyType::gold, BigNumber(UnitType::Z, 1));
    for (const Stat line :
        {Stat::ATTACK_1, Stat::HEALTH_1, Stat::HEALTH_REGEN_1, Stat::ATTACK_SPEED, Stat::CRITICAL_CHANCE, Stat::CRITICAL_DAMAGE_1}) {
        const StatType stat = StatHelper::GetParentStatType(line);
        for (int level = 1; level < 20; ++level) {
            const std::string before = PlayerStats().GetValueText(stat);
            ASSERT_EQ(Buy(line, 1), 1);
            EXPECT_NE(PlayerStats().GetValueText(stat), before) << engine::EnumName(line) << " after level " << level;
        }
    }
}

TEST_F(Upgrades, OpenRowsComeFirstThenLockedThenFull) {
    PlayerStats().CheatStatLevel(Stat::ATTACK_1, 1000);
    std::string order;
    for (const StatRowModel* row : PlayerStats().GetSortedStatRowModels()) order.append(engine::EnumName(row->EnhanceStatType)).append(" ");
    EXPECT_TRUE(order.starts_with("ATTACK_2 HEALTH_1 HEALTH_REGEN_1 ATTACK_SPEED CRITICAL_CHANCE CRITICAL_DAMAGE_1 DOUBLE_SHOT")) << order;
    EXPECT_TRUE(order.ends_with("CRITICAL_DAMAGE_4 ATTACK_1 ")) << order;
    PlayerStats().CheatStatLevel(Stat::ATTACK_2, 7);
    EXPECT_EQ(PlayerStats().GetStatLevel()[StatType::attack], 1007) << "what is told after a won stage";
    EXPECT_EQ(PlayerStats().GetStatLevel()[StatType::triple_shot], 1);
}

TEST_F(Upgrades, PowerStaysANumberWhateverTheBonuses) {
    SetEffects(EffectSource::MASTERY, {Bonus(EffectType::hero_dodge, 0.75f)});
    const BigNumber most = PlayerStats().GetPower();
    SetEffects(EffectSource::MASTERY, {Bonus(EffectType::hero_dodge, 1)});
    EXPECT_EQ(PlayerStats().GetPower(), most) << "dodging counts up to what a fight allows";
    EXPECT_TRUE(most.IsGreaterThanZero());
}

TEST_F(Upgrades, GoldSpentIsReportedAsOneSum) {
    Money().SetMoney(MoneyType::gold, ToBigNumber(100000));
    Buy(Stat::ATTACK_1, 5);
    Buy(Stat::HEALTH_1, 5);
    EXPECT_EQ(_analyticsEvents, std::vector<std::string>());
    PlayerStats().UpdateRealTime(120);
    PlayerStats().UpdateRealTime(1);
    PlayerStats().UpdateRealTime(121);
    EXPECT_EQ(_analyticsEvents, std::vector<std::string>{"spend_resource enhance_stat"});
}

TEST(StatTables, LevelsPastTheLastRowGoOnGettingDearer) {
    Player::HeroStatEnhanceCostCsv costs;
    costs.numberUp = 1.1f;
    costs.lastCostUnit = {UnitType::A, 1};
    costs.lastLevel = 100;
    costs.statEnhanceCostLevels = {{1, {UnitType::normal, 5}}, {1, {UnitType::normal, 9}}};
    costs.Convert();
    EXPECT_EQ(costs.GetCost(1), BigNumber(UnitType::normal, 5));
    EXPECT_EQ(costs.GetCost(100), BigNumber(UnitType::normal, 1000));
    EXPECT_EQ(costs.GetCost(102), BigNumber(UnitType::normal, 1210));
}

TEST(StatTables, AnOldLevelIsSpreadOverTheLines) {
    Player::StatChildCsv attack;
    attack.enhanceStatMaxLevelCsv = {{Stat::ATTACK_1, 100}, {Stat::ATTACK_2, 200}};
    const struct {
        int level;
        std::vector<int> expected;
    } cases[] = {{0, {1}}, {50, {50}}, {100, {100, 1}}, {150, {100, 50}}, {500, {100, 200}}};
    for (const auto& c : cases) {
        std::vector<int> levels;
        for (const auto& part : attack.GetEnhanceStatDataList(c.level)) levels.push_back(part.Level);
        EXPECT_EQ(levels, c.expected) << c.level;
    }
}
