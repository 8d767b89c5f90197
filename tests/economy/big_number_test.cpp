#include "economy/big_number.h"

#include <limits>

#include <gtest/gtest.h>

using enum UnitType;
using Units = std::vector<Unit>;

// Expects exactly these units with these values; a unit of 0 differs from a missing one. BigNumber's == would only compare rounded values.
static void ExpectUnits(const BigNumber& number, const Units& expected, const char* what) {
    const Units units = number.ToUnits();
    ASSERT_EQ(units.size(), expected.size()) << what;
    for (size_t i = 0; i < units.size(); ++i) {
        EXPECT_EQ(units[i].unitType, expected[i].unitType) << what;
        EXPECT_FLOAT_EQ(units[i].unitValue, expected[i].unitValue) << what;
    }
}

TEST(BigNumber, IsWrittenInThousands) {
    const float infinity = std::numeric_limits<float>::infinity();
    const Units one{{A, 1.5f}}, several{{normal, 5000}, {A, 1}, {normal, 7}};
    const struct {
        const char* what;
        BigNumber number;
        Units expected;
    } cases[] = {
        {"whole thousands carry up", {normal, 1234.5f}, {{normal, 234.5f}, {A, 1}}},
        {"a fraction moves down", {A, 1500.5f}, {{normal, 500}, {A, 500}, {B, 1}}},
        {"nothing in a higher unit", {A, 0.0f}, {{normal, 0}}},
        {"a negative marker stays", {normal, -1.0f}, {{normal, -1}}},
        {"a whole number is exact", {normal, 123456789}, {{normal, 789}, {A, 456}, {B, 123}}},
        {"just below a thousand", {normal, 999.99999999}, {{normal, 0}, {A, 1}}},
        {"below the lowest unit", {static_cast<UnitType>(-1), 5.0f}, {}},
        {"one unit is brought into shape", BigNumber(one), {{normal, 500}, {A, 1}}},
        {"several are taken as they are", BigNumber(several), {{normal, 5000}, {A, 1}}},
        {"no number", {normal, infinity - infinity}, {{normal, 0}}},
    };
    for (const auto& c : cases) ExpectUnits(c.number, c.expected, c.what);
}

TEST(BigNumber, AddsAndSubtractsToTheLastCoin) {
    const BigNumber full{Units{{normal, 999}, {A, 999}, {B, 999}}};
    const struct {
        const char* what;
        BigNumber number;
        Units expected;
    } cases[] = {
        {"999 + 1", BigNumber(normal, 999) + BigNumber(normal, 1), {{normal, 0}, {A, 1}}},
        {"a carry runs through", full + Unit{normal, 1}, {{normal, 0}, {A, 0}, {B, 0}, {C, 1}}},
        {"a borrow runs through", BigNumber(C, 1) - BigNumber(normal, 1), {{normal, 999}, {A, 999}, {B, 999}}},
        {"7 - 5", BigNumber(normal, 7) - BigNumber(normal, 5), {{normal, 2}}},
        {"5 - 7", BigNumber(normal, 5) - BigNumber(normal, 7), {}},
        {"a marker below zero gives no thousand", BigNumber(normal, -5) - BigNumber(), {{normal, 0}}},
        {"a borrow that rounds back", BigNumber(A, 1) + Unit{normal, 1.2f} - BigNumber(normal, 1.2000001f), {{normal, 0}, {A, 1}}},
        {"the top unit keeps everything", BigNumber(ZZ, 999) + BigNumber(ZZ, 501), {{normal, 0}, {ZZ, 1500}}},
    };
    for (const auto& c : cases) ExpectUnits(c.number, c.expected, c.what);
}

// Ten thousand random sums against plain 64-bit arithmetic.
TEST(BigNumber, SumsAgreeWithIntegers) {
    uint64_t seed = 1;
    const auto next = [&] { return (seed = seed * 6364136223846793005u + 1442695040888963407u) >> (14 + seed % 40); };
    const auto value = [](const BigNumber& number) {
        uint64_t sum = 0;
        for (int unit = 6; unit >= 0; --unit) sum = sum * 1000 + static_cast<uint64_t>(number.GetUnit(static_cast<UnitType>(unit)));
        return sum;
    };
    for (int i = 0; i < 10000; ++i) {
        const uint64_t a = next(), b = next();
        const BigNumber x(normal, a), y(normal, b);
        ASSERT_EQ(value(x + y), a + b);
        ASSERT_EQ(value(x - y), a > b ? a - b : 0);
        ASSERT_EQ(x > y, a > b);
    }
}

TEST(BigNumber, MultipliesAsExactlyAsAFloat) {
    const struct {
        const char* what;
        BigNumber number;
        double expected;
    } cases[] = {
        {"units add", BigNumber(B, 2) * BigNumber(C, 3), 6e15},
        {"a part of a higher unit", BigNumber(B, 5) * 0.05f, 250000},
        {"a float", BigNumber(normal, 1000) * 1.5f, 1500},
        {"by nothing", BigNumber(B, 2) * 0, 0},
        {"by less than nothing", BigNumber(B, 2) * -1.0f, 0},
        {"a share", BigNumber(A, 9) / 3, 3000},
        {"a share among nobody", BigNumber(A, 9) / 0, 0},
        {"a power", BigNumber::Pow({normal, 10}, 7), 1e7},
        {"the power of nothing", BigNumber::Pow({normal, 10}, -3), 1},
    };
    for (const auto& c : cases) EXPECT_NEAR(c.number.GetValueInDouble(), c.expected, c.expected * 1e-6) << c.what;
    EXPECT_FLOAT_EQ(BigNumber(B, 3) / BigNumber(A, 2), 1500);
    EXPECT_EQ(BigNumber(B, 3) / BigNumber(), 0);
}

TEST(BigNumber, TheLargestNumbersStayNumbers) {
    BigNumber number(ZZ, 999);
    for (int i = 0; i < 50; ++i) number = number * number + number;
    EXPECT_GE(number, BigNumber(ZZ, 1e26f));
    EXPECT_EQ(number.GetValueTextInNormal(), "1e+27ZZ");
    EXPECT_GE(number * BigNumber::One(), BigNumber(ZZ, 9e26f)) << "does not shrink";
    EXPECT_EQ(number / number, 1);
    EXPECT_LT(number / BigNumber::One(), std::numeric_limits<float>::infinity());
    EXPECT_LT(number.GetValueInDouble(), std::numeric_limits<double>::infinity());
    EXPECT_EQ(BigNumber(Units{{B, 5000}, {A, 0}}).GetValueInInteger(), std::numeric_limits<int32_t>::max());
}

TEST(BigNumber, Compares) {
    const BigNumber zero, written(normal, 0);
    EXPECT_FALSE(zero == written) << "a digit that was never written is not one that is 0";
    EXPECT_TRUE(zero >= written && written >= zero && !(zero > written) && !(written > zero));
    EXPECT_TRUE(BigNumber(normal, 0.4f) == written);
    EXPECT_TRUE(BigNumber(normal, 0.4f) > written);
    EXPECT_TRUE(BigNumber(normal, -5) >= zero && zero >= BigNumber(normal, -5));
    EXPECT_TRUE(BigNumber(A, 1) > BigNumber(normal, 999.9f));
}

TEST(BigNumber, ReadsWellAtEverySize) {
    const struct {
        BigNumber number;
        // The expected texts: without decimals below 1000, with them, and in percent.
        const char *whole, *exact, *percent;
    } cases[] = {
        {{}, "0", "0", "0%"},
        {{normal, 1.5f}, "2", "1.5", "150%"},
        {{normal, 0.255f}, "0", "0.26", "25.5%"},
        {{normal, 999}, "999", "999", "99.9A%"},
        {{normal, 1000}, "1A", "1A", "100A%"},
        {{normal, 12500}, "12.5A", "12.5A", "1.25B%"},
        {{normal, 999999}, "1B", "1B", "100B%"},
        {{normal, 1005000}, "1.01B", "1.01B", "100.5B%"},
        {{B, 5}, "5B", "5B", "500B%"},
        {BigNumber(Units{{normal, 5000}, {normal, 0}}), "5,000", "5000", "500A%"},
        {{normal, -1}, "-1", "-1", "0%"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(c.number.GetValueTextInNormal(false), c.whole);
        EXPECT_EQ(c.number.GetValueTextInNormal(true), c.exact);
        EXPECT_EQ(c.number.GetValueTextInPercent(), c.percent);
    }
}

TEST(BigNumber, IsSavedDigitByDigitAndReadBackWithoutTheBrokenOnes) {
    const BigNumber number(B, 12.5f);
    BigNumber again;
    ASSERT_TRUE(again.Load(number.Save()));
    EXPECT_EQ(again.ToUnits(), number.ToUnits());

    engine::Value broken;
    ASSERT_TRUE(engine::ParseJson(R"({"normal": {"unit_type": 0, "unit_value": 7}, "A": {"unit_type": 1, "unit_value": 3},
        "??": {"unit_type": 99, "unit_value": 5}, "B": {"unit_type": 2, "unit_value": -4}, "C": "much"})",
        broken));
    ASSERT_TRUE(again.Load(broken));
    ExpectUnits(again, {{normal, 7}, {A, 3}}, "broken digits are left out");
    EXPECT_FALSE(again.Load("much"));
    EXPECT_TRUE(again.Parse("12.5A") && again == BigNumber(normal, 12500));
    EXPECT_FALSE(again.Parse("12.5Q1") || again.Parse("A") || again.Parse("") || again.Parse("nan"));
}
