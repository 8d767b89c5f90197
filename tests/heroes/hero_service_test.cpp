#include "heroes/hero_service.h"

#include "economy/effect_service.h"
#include "economy/resource_service.h"
#include "economy/stat_calculator.h"
#include "support/game_test.h"

using enum MoneyType;

class Heroes : public testing::Test {
protected:
    static constexpr int kHeroWick = 101, kHeroFuse = 103;  // the ids of the heroes Wick and Fuse
    static HeroService& Service() { return PlayerService::Of<HeroService>(); }
    static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
    static int AmountOf(MoneyType money) { return Money().GetMoney(money).GetValueInInteger(); }
    static int NeededExp(int level) { return Service().HeroConfigData().GetHeroExpRequireOfLevel(level).expRequire; }
    // Spends shards until the hero Wick has all the experience that his next level needs.
    static void FillExperience() {
        Money().SetMoney(exp_shard, BigNumber(UnitType::normal, 100000));
        while (Service().GetPlayerHero(kHeroWick).HeroExpOwned < NeededExp(Service().GetHeroLevel(kHeroWick) + 1))
            if (Service().OnEnhanceHero(kHeroWick) != LogicCode::SUCCESS) break;
    }

    GameTest _game;
};

TEST_F(Heroes, ANewPlayerHasWick) {
    EXPECT_EQ(Service().GetAllHeroesOwned(), std::vector{kHeroWick});
    EXPECT_EQ(Service().GetHeroUsing(), kHeroWick);
    EXPECT_EQ(Service().GetHeroLevel(kHeroWick), 1);
    EXPECT_EQ(Service().OnEquipHero(kHeroWick), LogicCode::HERO_IS_EQUIPPED);
    EXPECT_EQ(Service().OnEquipHero(kHeroFuse), LogicCode::HERO_NOT_OWNED);
    ResourceService::Add({ResourceType::hero, kHeroFuse, 0}, EarnSource::shop, "");
    EXPECT_EQ(Service().OnEquipHero(kHeroFuse), LogicCode::SUCCESS);
    EXPECT_EQ(Service().GetHeroUsing(), kHeroFuse);
}

TEST_F(Heroes, AShardBringsExperience) {
    EXPECT_EQ(Service().OnEnhanceHero(kHeroWick), LogicCode::NOT_ENOUGH_RESOURCES);
    Money().SetMoney(exp_shard, BigNumber(UnitType::normal, 2));
    EXPECT_EQ(Service().OnEnhanceHero(kHeroWick), LogicCode::SUCCESS);
    EXPECT_EQ(AmountOf(exp_shard), 1);
    const PlayerHero wick = Service().GetPlayerHero(kHeroWick);
    EXPECT_EQ(wick.Level == 1 ? wick.HeroExpOwned : wick.HeroExpOwned + NeededExp(2), HeroConstant::HERO_EXP_PER_ENHANCE);
}

TEST_F(Heroes, RisesThroughGatesAndStoneLevelsToTheLastOne) {
    int ascensions = 0, stoneLevels = 0, stonesLeft = 10000;
    Money().SetMoney(elder_stone, BigNumber(UnitType::normal, stonesLeft));
    for (int step = 0; step < 1000 && Service().GetHeroLevel(kHeroWick) < HeroConstant::HERO_LEVEL_MAX; ++step) {
        const int level = Service().GetHeroLevel(kHeroWick);
        FillExperience();
        int stones = 0;
        if (Service().IsHeroInAscensionStatus(kHeroWick, stones)) {
            EXPECT_EQ(Service().OnEnhanceHero(kHeroWick), LogicCode::HERO_IS_IN_ASCENSION_STATUS);
            const float attack = StatCalculator::CalculateAttackBuff();
            ASSERT_EQ(Service().OnAscensionHero(kHeroWick), LogicCode::SUCCESS);
            EXPECT_GT(StatCalculator::CalculateAttackBuff(), attack) << "the gate at " << level;
            ++ascensions;
        } else if (Service().IsNeedElderStone(kHeroWick, stones)) {
            ASSERT_EQ(Service().OnEnhanceHeroByElderStone(kHeroWick), LogicCode::SUCCESS);
            ++stoneLevels;
        }
        stonesLeft -= stones;
        EXPECT_EQ(AmountOf(elder_stone), stonesLeft) << "paid once, at " << level;
    }
    EXPECT_EQ(Service().GetHeroLevel(kHeroWick), HeroConstant::HERO_LEVEL_MAX);
    EXPECT_GT(ascensions, 0);
    EXPECT_GT(stoneLevels, 0);
    EXPECT_EQ(Service().OnEnhanceHero(kHeroWick), LogicCode::HERO_ALREADY_MAX_LEVEL);
}

TEST_F(Heroes, ALevelThatIsNotForSaleStaysSo) {
    Money().SetMoney(elder_stone, BigNumber(UnitType::normal, 100));
    EXPECT_NE(Service().OnEnhanceHeroByElderStone(kHeroWick), LogicCode::SUCCESS);
    EXPECT_EQ(Service().GetHeroLevel(kHeroWick), 1);
}

TEST_F(Heroes, AreBoughtOnce) {
    const int price = Service().HeroConfigData().heroUnlockConditionMap.Find(kHeroFuse)->spentQuantity;
    Money().SetMoney(gem, BigNumber(UnitType::normal, price * 2));
    EXPECT_EQ(Service().BuyHero(kHeroWick), LogicCode::HERO_CAN_NOT_BUY);
    EXPECT_EQ(Service().BuyHero(999), LogicCode::HERO_UNLOCK_CONDITION_NOT_HAVE_DATA);
    EXPECT_EQ(Service().BuyHero(kHeroFuse), LogicCode::SUCCESS);
    EXPECT_EQ(Service().BuyHero(kHeroFuse), LogicCode::HERO_CAN_NOT_BUY);
    EXPECT_EQ(AmountOf(gem), price);
}

TEST_F(Heroes, APreviewGivesItsGiftOnce) {
    Service().GetPreviewHeroGift(kHeroFuse);
    Service().GetPreviewHeroGift(kHeroFuse);
    EXPECT_EQ(AmountOf(gem), 20);
}

TEST_F(Heroes, TwelveAtTheLastLevelAreNoCheat) {
    for (const auto& hero : Service().GetAllHeroesDetails()) {
        Service().OnEarnNewHero(hero.id);
        Service().CheatLevelHero(hero.id, 999);
    }
    EXPECT_EQ(Service().GetTotalMasteryPoint(), 1200);
    EXPECT_EQ(Service().GetTotalAscensionPoint(), 1200);
    EXPECT_FALSE(Service().IsCheatHero());
    Service().OnEarnNewHero(999);
    EXPECT_TRUE(Service().IsCheatHero());
}
