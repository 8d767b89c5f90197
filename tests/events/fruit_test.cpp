#include "events/companies.h"

#include "support/hear_events.h"

struct Fruit : testing::Test, Companies {
    GameTest game;
    static constexpr EventType ALL[] = {event_summon, event_new_year, event_lunar_new_year};
    void SetUp() override {
        for (const EventType type : ALL) Come(type, 14, 0, 14), FruitEventService::Of(type);
    }
    // Claims all fruit that can be picked now, and returns how many there were.
    static int Pick(FruitEventService& company) {
        int picked = 0;
        for (const SummonLevelRequired& slot : company.Slots()) picked += !company.ExchangeSummonToFruit(slot.level).empty();
        return picked;
    }
};

TEST_F(Fruit, OneSummonsOf35OpensTwoWithEveryCompany) {
    Summon(35);
    for (const EventType type : ALL) {
        FruitEventService& company = FruitEventService::Of(type);
        EXPECT_EQ(Pick(company), 2);
        EXPECT_EQ(company.CanGetFruit(), PickFruitStage::NotEnoughSummon);
        EXPECT_EQ(company.TotalSummon(), 35);
    }
}

TEST_F(Fruit, NoneComesTwiceADayAndAtMidnightAllHangAgain) {
    FruitEventService& jugglers = FruitEventService::Of(event_summon);
    const auto& fruits = HearEvents([](std::string_view event, const auto& p) {
        std::string text;
        for (const auto& [name, value] : p)
            if (name == "source_id") text = value.AsText();
        return event == "earn_resource" ? text : "";
    });
    for (int day = 0; day < 6; ++day) {
        Summon(500);
        const size_t before = fruits.size();
        const double purse = Purse();
        EXPECT_TRUE(jugglers.ExchangeSummonToFruit(3).size() > 0);
        EXPECT_TRUE(jugglers.ExchangeSummonToFruit(3).empty()) << "a second tap";
        EXPECT_EQ(Pick(jugglers), 4);
        EXPECT_EQ(Pick(jugglers), 0);
        EXPECT_EQ(jugglers.CanGetFruit(), PickFruitStage::PickAll);
        EXPECT_GT(Purse(), purse);
        EXPECT_EQ(std::set<std::string>(fruits.begin() + static_cast<ptrdiff_t>(before), fruits.end()).size(), 5u)
            << "each is something else";
        EXPECT_EQ(jugglers.TotalSummon(), 500 * (day + 1)) << "the bar goes on";
        Later(game, 1);
        EXPECT_FALSE(jugglers.IsClaimedSlotFruit(3));
    }
}

TEST_F(Fruit, AChestOfTheBarPaysOnceASeason) {
    FruitEventService& jugglers = FruitEventService::Of(event_summon);
    const int first = jugglers.GetBonusRewardConfig().front().summonRequired;
    EXPECT_TRUE(jugglers.ClaimBonusReward(first).empty());
    Summon(first);
    EXPECT_FALSE(jugglers.ClaimBonusReward(first).empty());
    Later(game, 1);
    EXPECT_TRUE(jugglers.ClaimBonusReward(first).empty());
    EXPECT_TRUE(jugglers.ClaimBonusReward(first + 1).empty()) << "there is no such chest";
}

TEST_F(Fruit, AGameThatRunsForMonthsCountsFromTheFirstPullOfASeason) {
    FruitEventService& jugglers = FruitEventService::Of(event_summon);
    Summon(200);
    for (int season = 0; season < 4; ++season) {
        // The clock jumps, as if the device had slept: the game has heard of no midnight.
        game.Device().clock = game.Device().clock + Duration::FromDays(14);
        Summon(11);
        EXPECT_EQ(jugglers.TotalSummon(), 11);
        EXPECT_TRUE(jugglers.OnEnterEventCalculate().IsSuccess());
        EXPECT_EQ(jugglers.TotalSummon(), 11) << "the first visit wipes nothing";
        EXPECT_EQ(Pick(jugglers), 1);
    }
}
