#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "growth/ring_service.h"
#include "support/game_test.h"

namespace {

struct Rings : testing::Test {
    GameTest game;
    RingService& rings = PlayerService::Of<RingService>();
    MoneyService& money = PlayerService::Of<MoneyService>();

    int64_t EarnRing(int level, std::vector<EffectDataSave> effects = {}) {
        return rings.OnEarnRing({.Id = rings.NewRingId(), .Level = level, .RingEffects = std::move(effects)}).Id;
    }
    static double Attack() { return PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack).GetValueInDouble(); }
    void SetDust(int dust) { money.SetMoney(MoneyType::ring_dust, BigNumber(UnitType::normal, dust)); }
    double Dust() { return money.GetMoney(MoneyType::ring_dust).GetValueInDouble(); }
};

}  // namespace

TEST_F(Rings, AWornRingMakesTheHeroStrongerAtOnce) {
    const double bare = Attack();
    const int64_t weak = EarnRing(1), strong = EarnRing(40);
    EXPECT_EQ(Attack(), bare);
    rings.EquipRing(weak);
    const double withWeak = Attack();
    EXPECT_GT(withWeak, bare);
    rings.EquipRing(strong);
    EXPECT_GT(Attack(), withWeak);
    rings.UnEquipRing();
    EXPECT_EQ(Attack(), bare);
}

TEST_F(Rings, StarsCostDustAndTakingApartReturnsSome) {
    const int64_t ring = EarnRing(1);
    rings.EquipRing(ring);
    const double before = Attack();
    SetDust(25);
    EXPECT_TRUE(rings.EnhanceRing(ring).IsSuccess());
    EXPECT_GT(Attack(), before);
    EXPECT_EQ(rings.EnhanceRing(ring).LogicCode, static_cast<int>(LogicCode::NOT_ENOUGH_RESOURCES));
    EXPECT_EQ(rings.GetRing(ring)->Star, 1);
    EXPECT_EQ(Dust(), 15);

    EXPECT_TRUE(rings.DismantleRing(ring).IsSuccess());
    EXPECT_EQ(Dust(), 30);
    EXPECT_FALSE(rings.GetEquippingRing());
    EXPECT_TRUE(rings.GetAllActiveEffects().empty());
    EXPECT_EQ(rings.EquipRing(ring).LogicCode, static_cast<int>(LogicCode::RING_NOT_OWNED));
}

TEST_F(Rings, LinesThatChangeTheSameThingStandTogetherAndTheSkillComesLast) {
    const auto line = [](EffectType type, int target, float value) {
        return EffectDataSave{type, EffectTarget::hero, CalculationType::multiply_add, target, value, -1, 0};
    };
    const int64_t id = EarnRing(5, {line(EffectType::stat_change, 1, 1), line(EffectType::move_speed, 0, 2),
                                       line(EffectType::stat_change, 2, 3), line(EffectType::stat_change, 1, 4)});
    std::vector<float> values;
    for (const EffectDataSave& effect : rings.GetRing(id)->RingEffects) values.push_back(effect.EffectValue);
    ASSERT_EQ(values.size(), 5u);
    values.pop_back();
    EXPECT_EQ(values, (std::vector<float>{1, 4, 3, 2}));
}
