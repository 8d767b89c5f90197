#include "events/event_helpers.h"

#include "support/record_events.h"

struct Fruit : testing::Test, EventHelpers {
    GameTest game;
    static constexpr EventType ALL[] = {event_summon, event_new_year, event_lunar_new_year};
    void SetUp() override {
        for (const EventType type : ALL) Schedule(type, 14, 0, 14), FruitEventService::Of(type);
    }
    // Claims all fruit that can be picked now, and returns how many there were.
    static int Pick(FruitEventService& fruitEvent) {
        int picked = 0;
        for (const SummonLevelRequired& slot : fruitEvent.Slots()) picked += !fruitEvent.ExchangeSummonToFruit(slot.level).empty();
        return picked;
    }
};

TEST_F(Fruit, OneSummonsOf35OpensTwoWithEveryCompany) {
    ReportSummons(35);
    for (const EventType type : ALL) {
        FruitEventService& fruitEvent = FruitEventService::Of(type);
        EXPECT_EQ(Pick(fruitEvent), 2);
        EXPECT_EQ(fruitEvent.CanGetFruit(), PickFruitStage::NotEnoughSummon);
        EXPECT_EQ(fruitEvent.TotalSummon(), 35);
    }
}

TEST_F(Fruit, NoneComesTwiceADayAndAtMidnightAllHangAgain) {
    FruitEventService& fruitEvent = FruitEventService::Of(event_summon);
    const auto& fruits = RecordEvents([](std::string_view event, const auto& p) {
        std::string text;
        for (const auto& [name, value] : p)
            if (name == "source_id") text = value.AsText();
        return event == "earn_resource" ? text : "";
    });
    for (int day = 0; day < 6; ++day) {
        ReportSummons(500);
        const size_t before = fruits.size();
        const double purse = CountMoney();
        EXPECT_TRUE(fruitEvent.ExchangeSummonToFruit(3).size() > 0);
        EXPECT_TRUE(fruitEvent.ExchangeSummonToFruit(3).empty()) << "a second tap";
        EXPECT_EQ(Pick(fruitEvent), 4);
        EXPECT_EQ(Pick(fruitEvent), 0);
        EXPECT_EQ(fruitEvent.CanGetFruit(), PickFruitStage::PickAll);
        EXPECT_GT(CountMoney(), purse);
        EXPECT_EQ(std::set<std::string>(fruits.begin() + static_cast<ptrdiff_t>(before), fruits.end()).size(), 5u)
            << "each is something else";
        EXPECT_EQ(fruitEvent.TotalSummon(), 500 * (day + 1)) << "the bar goes on";
        SkipDays(game, 1);
        EXPECT_FALSE(fruitEvent.IsClaimedSlotFruit(3));
    }
}

TEST_F(Fruit, AChestOfTheBarPaysOnceASeason) {
    FruitEventService& fruitEvent = FruitEventService::Of(event_summon);
    const int first = fruitEvent.GetBonusRewardConfig().front().summonRequired;
    EXPECT_TRUE(fruitEvent.ClaimBonusReward(first).empty());
    ReportSummons(first);
    EXPECT_FALSE(fruitEvent.ClaimBonusReward(first).empty());
    SkipDays(game, 1);
    EXPECT_TRUE(fruitEvent.ClaimBonusReward(first).empty());
    EXPECT_TRUE(fruitEvent.ClaimBonusReward(first + 1).empty()) << "there is no such chest";
}

TEST_F(Fruit, AGameThatRunsForMonthsCountsFromTheFirstPullOfASeason) {
    FruitEventService& fruitEvent = FruitEventService::Of(event_summon);
    ReportSummons(200);
    for (int season = 0; season < 4; ++season) {
        // The clock jumps by two weeks, as when the device has slept: the game has not noticed yet that a new day has begun.
        game.Device().clock = game.Device().clock + Duration::FromDays(14);
        ReportSummons(11);
        EXPECT_EQ(fruitEvent.TotalSummon(), 11);
        EXPECT_TRUE(fruitEvent.OnEnterEventCalculate().IsSuccess());
        EXPECT_EQ(fruitEvent.TotalSummon(), 11) << "the first visit wipes nothing";
        EXPECT_EQ(Pick(fruitEvent), 1);
    }
}
