#include "economy_test.h"
#include "engine/number_marks.h"

using enum MoneyType;

using Purse = EconomyTest;

TEST(Numbers, AreWrittenInThePlayersLanguage) {
    GameTest game({.language = "de"});
    LocalizeService::Initialize().Forget();
    const BigNumber gold(UnitType::A, 85.04);
    EXPECT_EQ(gold.GetValueTextInNormal(), "85,04A");
    EXPECT_EQ(BigNumber(UnitType::normal, 0.125).GetValueTextInPercent(), "12,5%");
    EXPECT_EQ(engine::Format("{0:N2} {1:0.#} {2:hh\\:mm}", {1234.5, 0.5, Duration::FromSeconds(3600)}), "1.234,50 0,5 01:00");
    const engine::PlainNumberScope plain;
    EXPECT_EQ(gold.GetValueTextInNormal(), "85.04A");
}

TEST_F(Purse, EveryChangeIsToldAndNothingFallsBelowZero) {
    std::vector<std::string> told;
    const auto tell = [&](const char* what) {
        return [&told, what](const Message& m) { told.push_back(what + m.As<MoneyMessage>().value.GetValueTextInNormal()); };
    };
    Sub(this, MessageId::money_earn, tell("earn "));
    Sub(this, MessageId::money_use, tell("use "));
    Sub(this, MessageId::money_change,
        [&](const Message& m) { told.push_back("change " + std::string(engine::EnumName(m.As<MoneyType>()))); });

    Money().AddMoney(gold, 1500);
    Money().SubMoney(gold, ToBigNumber(2000), SpendSource::none);
    Money().SubMoney(gem, ToBigNumber(5), SpendSource::none);
    EXPECT_EQ(told, (std::vector<std::string>{"change gold", "earn 1.5A", "change gold", "use 2A", "change gem", "use 5"}));
    EXPECT_FALSE(Money().GetMoney(gold).IsGreaterThanZero());
    EXPECT_FALSE(Money().IsHaveEnoughMoney(gold, 1));
}

TEST_F(Purse, OneGiftFillsTheFiveDungeonKeys) {
    const auto changes = CountMessages(MessageId::money_change), earned = CountMessages(MessageId::money_earn);
    Money().AddAllDungeonKey(ToBigNumber(2));
    for (const MoneyType key : {dungeon_gold_key, dungeon_gem_key, dungeon_relic_key, dungeon_trait_key, dungeon_ring_key})
        EXPECT_TRUE(Money().IsHaveEnoughMoney(key, 2)) << engine::EnumName(key);
    EXPECT_FALSE(Money().IsHaveEnoughMoney(trait_key, 1));
    EXPECT_EQ(*changes, 5);
    EXPECT_EQ(*earned, 0);
}

TEST_F(Purse, FiveMillionGemsAreTooMany) {
    Money().SetMoney(gem, ToBigNumber(4999999));
    EXPECT_FALSE(Money().IsCheatMoney());
    Money().AddMoney(gem, 1);
    EXPECT_TRUE(Money().IsCheatMoney());
}

TEST_F(Purse, IsReadAsItWasWritten) {
    PlayerMoneyCollection record, again;
    record.AddMoney(gold, BigNumber(UnitType::C, 1.25));
    record.AddMoney(elder_stone, BigNumber(UnitType::normal, 3));
    for (const engine::Store store : {engine::Store::Device, engine::Store::Cloud}) {
        engine::Value saved;
        ASSERT_TRUE(engine::ParseJson(engine::WriteJson(engine::ToValue(record, store)), saved));
        engine::LoadValue(again, saved, store);
        EXPECT_EQ(again.GetMoney(gold).ToUnits(), record.GetMoney(gold).ToUnits());
        EXPECT_EQ(again.GetMoney(elder_stone), BigNumber(UnitType::normal, 3));
        EXPECT_EQ(saved["moneys"]["gold"]["money_value"]["C"]["unit_value"].AsDouble(), 1);
    }
}
