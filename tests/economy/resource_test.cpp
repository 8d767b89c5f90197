#include "economy/item_random_service.h"
#include "economy/resource_config_data.h"
#include "economy/resource_service.h"
#include "economy_test.h"
#include "foundation/singleton.h"

using enum ResourceType;

class Resources : public EconomyTest {
protected:
    static ResourceItem Gold(int amount) { return {money, static_cast<int>(MoneyType::gold), amount}; }
    static ResourceItem Gems(int amount) { return {money, static_cast<int>(MoneyType::gem), amount}; }
};

TEST_F(Resources, AListIsMergedAndGrantedOnce) {
    const std::vector<ResourceItem> rewards{Gold(100), Gems(5), Gold(50)};
    const auto changes = CountMessages(MessageId::money_change);
    ResourceService::AddAll(rewards, EarnSource::campaign, "10101");
    EXPECT_EQ(Money().GetMoney(MoneyType::gold), ToBigNumber(150));
    EXPECT_EQ(Money().GetMoney(MoneyType::gem), ToBigNumber(5));
    EXPECT_EQ(*changes, 2);
    EXPECT_EQ(rewards[0].ResourceBigNumber, ToBigNumber(100)) << "the list itself stays as it was";
    ResourceService::AddAll(rewards, EarnSource::shop, "", ResourceFromType::iap);
    ResourceService::AddAll(rewards, EarnSource::cheat, "", ResourceFromType::cheat);
    EXPECT_EQ(_analyticsEvents, (std::vector<std::string>{"earn_resource campaign", "buy_resource shop"}));
}

TEST_F(Resources, EachKindReachesItsOwnerAndNoneIsLostInSilence) {
    std::vector<std::string> errors;
    const auto old = engine::SetLogSink([&](engine::LogLevel level, std::string_view text) {
        if (level == engine::LogLevel::Error) errors.emplace_back(text);
    });
    int pets = 0, stars = 0;
    ResourceService::SetOwner(pet, [&](const ResourceItem& item) { pets += item.ResourceBigNumber.GetValueInInteger(); });
    ResourceService::SetOwner(MoneyType::zodiac_exp, [&](const ResourceItem&) { ++stars; });

    ResourceService::Add({pet, 3, 2}, EarnSource::shop, "");
    ResourceService::Add({money, static_cast<int>(MoneyType::zodiac_exp), 7}, EarnSource::shop, "");
    // This kind of reward needs no owner: the feature that sells it also gives it out.
    ResourceService::Add({membership_daily_reward, 0, 1}, EarnSource::shop, "");
    EXPECT_EQ(errors, std::vector<std::string>());
    ResourceService::SetOwner(skill, nullptr);
    ResourceService::Add({skill, 101, 1}, EarnSource::shop, "");
    const size_t told = _analyticsEvents.size();
    ResourceService::AddAll(
        {{gacha_chest, 1, 2}, {item_random, 0, 1}, {pet_random, 0, 1}, {zodiac_star_random, 0, 1}}, EarnSource::shop, "");
    engine::SetLogSink(old);
    EXPECT_EQ(_analyticsEvents.size(), told) << "what nobody has opened was not given";

    EXPECT_EQ(pets, 2);
    EXPECT_EQ(stars, 1);
    EXPECT_FALSE(Money().GetMoney(MoneyType::zodiac_exp).IsGreaterThanZero());
    ASSERT_EQ(errors.size(), 5u);
    EXPECT_NE(errors[1].find("gacha_chest_1"), std::string::npos) << errors[1];
    EXPECT_NE(errors[0].find("skill_101"), std::string::npos) << errors[0];
}

TEST_F(Resources, RandomKindsBecomeThings) {
    auto& random = Singleton::Of<ItemRandomService>();
    for (const ResourceType kind : {pet, gear_weapon, gear_armor, skill})
        random.SetRarityData(kind, [] { return ItemRandomService::RarityData{{RarityEnum::common, {1, 2}}, {RarityEnum::rare, {9}}}; });
    const auto items = ResourceService::GetRewardConverted({Gold(5), {item_random, static_cast<int>(RarityEnum::common), 20},
        {pet_random, static_cast<int>(RarityEnum::exotic), 1}, {item_random, 0, 0}});
    ASSERT_GE(items.size(), 3u);
    EXPECT_EQ(items.front(), Gold(0));
    EXPECT_EQ(items.back(), ResourceItem(pet, 9, 1)) << "the highest there is in place of an exotic one";
    int common = 0;
    for (size_t i = 1; i + 1 < items.size(); ++i) {
        EXPECT_TRUE(items[i].ResourceId == 1 || items[i].ResourceId == 2);
        common += items[i].ResourceBigNumber.GetValueInInteger();
    }
    EXPECT_EQ(common, 20);
}

TEST(ItemRandom, KindsAndItemsStayTogether) {
    const auto sorted = ItemRandomService::SortItems({{pet, 2, 1}, {skill, 5, 1}, {pet, 1, 1}, {pet, 2, 1}, {skill, 5, 3}});
    ASSERT_EQ(sorted.size(), 3u);
    EXPECT_EQ(sorted[0].GetKeyCheckSame() + sorted[1].GetKeyCheckSame() + sorted[2].GetKeyCheckSame(), "pet_2pet_1skill_5");
    EXPECT_EQ(sorted[0].ResourceBigNumber, BigNumber(UnitType::normal, 2));
    EXPECT_EQ(sorted[2].ResourceBigNumber, BigNumber(UnitType::normal, 4));
}
