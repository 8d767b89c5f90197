#include "shop/summon/gacha_service.h"

#include <cmath>
#include <map>

#include "campaign/campaign_service.h"
#include "economy/chest_type.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/load_sprite_service.h"
#include "heroes/gear/gear_service.h"
#include "shop/summon/modal_gacha_show_reward.h"
#include "shop/summon/sheet_summon.h"
#include "support/game_test.h"
#include "uikit/menu_messages.h"

namespace {

class Summons : public testing::Test {
protected:
    GameTest game;
    MoneyService& money = PlayerService::Of<MoneyService>();
    GachaService& gacha = PlayerService::Of<GachaService>();
    std::vector<GachaResourceData> finds;  // what the last summons brought

    void SetGems(int gems) { money.SetMoney(MoneyType::gem, BigNumber(UnitType::normal, gems)); }
    int Gems() { return money.GetMoney(MoneyType::gem).GetValueInInteger(); }
    void Open(int gems) {
        game.Start();
        PlayerService::Of<CampaignService>().CheatState(10501);
        SetGems(gems);
        Pub(nullptr, MessageId::go_to_shop_sheet, GoToShopMessage());
        game.Play(1);
    }
};

TEST_F(Summons, ChancesAreWhatTheirPageSays) {
    for (const Gacha::GachaRateConfig& level : gacha.GachaConfigData().GetGachaRateConfigs()) {
        int64_t hundredths = 0;
        for (const auto& row : level.rateRarityConfigs) hundredths += std::lround(row.rate * 100);
        EXPECT_EQ(hundredths, 10'000) << "level " << level.summonLevel;
    }
    constexpr int kPulls = 100'000;
    for (const int level : {1, 9, 20}) {
        const auto& rates = gacha.GachaConfigData().GetGachaRateConfig(level);
        std::map<RarityEnum, int> drawn;
        for (const ResourceItem& item : gacha.DrawItems(GachaType::gear, rates, kPulls))
            ++drawn[RarityService::GetRarity(item.ResourceType, item.ResourceId)];
        for (const auto& row : rates.rateRarityConfigs)
            EXPECT_NEAR(100.0 * drawn[row.rarity] / kPulls, row.rate, row.rate > 0 ? 0.5 : 0)
                << level << " " << engine::EnumName(row.rarity);
    }
}

TEST_F(Summons, ArePaidAndOwnedWhenTheCallReturns) {
    SetGems(149);
    EXPECT_EQ(gacha.GachaPremium(GachaType::gear, finds).LogicCode, static_cast<int>(LogicCode::NOT_ENOUGH_RESOURCES));
    EXPECT_TRUE(finds.empty());
    SetGems(150);
    ASSERT_TRUE(gacha.GachaPremium(GachaType::gear, finds).IsSuccess());
    EXPECT_EQ(Gems(), 0);
    ASSERT_EQ(finds.size(), 35u);
    std::map<std::string, int> copies;
    for (const auto& find : finds)
        EXPECT_EQ(find.IsNew, ++copies[find.ResourceItem.GetKeyCheckSame()] == 1) << "only the first of its kind is new";
    for (const auto& find : finds) {
        const GearType type = find.ResourceItem.ResourceType == ResourceType::gear_weapon ? GearType::weapon : GearType::armor;
        EXPECT_TRUE(PlayerService::Of<GearService>().Ladder(type).IsOwned(find.ResourceItem.ResourceId));
    }
    int left = 0;
    EXPECT_EQ(gacha.GetLevelGacha(gacha.GetNumberOfGacha(GachaType::gear), left), 2);
    EXPECT_EQ(left, 15);
}

TEST_F(Summons, LevelsRiseWithThePullsAndEndWithTheTable) {
    int left = 0;
    struct {
        int pulls, level, left;  // left: pulls made since that level was reached
    } const cases[] = {{0, 1, 0}, {19, 1, 19}, {20, 2, 0}, {60, 3, 0}, {1'000'000, 20, 0}};
    for (const auto& c : cases) {
        EXPECT_EQ(gacha.GetLevelGacha(c.pulls, left), c.level) << c.pulls;
        if (c.level < 20) EXPECT_EQ(left, c.left) << c.pulls;
    }
    for (const int level : {1, 7, 20}) {
        gacha.CheatLevelGacha(GachaType::pet, level);
        EXPECT_EQ(gacha.GetLevelGacha(gacha.GetNumberOfGacha(GachaType::pet), left), level);
    }
    gacha.CheatLevelGacha(GachaType::pet, 99);  // a damaged record may have such a level
    int items = 0;
    for (const ResourceItem& item :
        ResourceService::GetRewardConverted({{ResourceType::gacha_chest, static_cast<int>(GachaChestType::summon), 2}}))
        items += item.ResourceBigNumber.GetValueInInteger();
    EXPECT_EQ(items, 22) << "chests open all the same";
}

TEST_F(Summons, ByAdGrowAndAreTwoADay) {
    const auto check = [&] { return gacha.CheckCanWatchAd(GachaType::gear).LogicCode; };
    const auto pass = [&](double minutes) { game.Device().clock = game.Device().clock + Duration::FromSeconds(60 * minutes); };
    gacha.GachaByAds(GachaType::gear, finds);
    EXPECT_EQ(finds.size(), 3u);
    EXPECT_EQ(check(), static_cast<int>(LogicCode::AD_IN_COUNT_DOWN));
    EXPECT_TRUE(gacha.CheckCanWatchAd(GachaType::skill).IsSuccess()) << "each pool has its own";
    pass(10);
    EXPECT_EQ(check(), static_cast<int>(LogicCode::AD_IN_COUNT_DOWN)) << "after the tenth minute, not with it";
    pass(0.01);
    EXPECT_EQ(check(), 0);
    gacha.GachaByAds(GachaType::gear, finds);
    EXPECT_EQ(finds.size(), 4u);
    pass(60);
    EXPECT_EQ(check(), static_cast<int>(LogicCode::REACH_MAX_NUMBER_WATCH_AD));
    pass(24 * 60);
    gacha.CheckNewDay();
    EXPECT_EQ(check(), 0);
    for (int i = 0; i < 40; ++i) gacha.GachaByAds(GachaType::gear, finds);
    EXPECT_EQ(finds.size(), 35u);
}

TEST(SummonsOnTheScreen, AreWholeOrDidNotHappenWhenTheGameIsKilled) {
    for (const double seconds : {0.3, 1.5, 4.0}) {
        const FreshFolder folder;
        const GameTest::Options options{.saves = folder / "saves", .cloud = folder / "cloud"};
        {
            GameTest game(options);
            game.Start();
            PlayerService::Of<CampaignService>().CheatState(10210);  // no offer opens by itself at this stage
            PlayerService::Of<MoneyService>().SetMoney(MoneyType::gem, BigNumber(UnitType::normal, 1000));
            game.Play(4);
            Pub(nullptr, MessageId::go_to_shop_sheet, GoToShopMessage());
            game.Play(1);
            game.Tap("sheet_summon/_gachaElements[0]/_premiumGachaBtn/_spentButtonUI");
            game.Play(seconds);
            game.Kill();
        }
        GameTest game(options);
        game.Start();
        const bool isPaid = PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger() == 850;
        int owned = 0;
        for (const GearType type : {GearType::weapon, GearType::armor})
            for (const int id : PlayerService::Of<GearService>().Ladder(type).GetOwned())
                owned += PlayerService::Of<GearService>().Ladder(type).GetCopies(id);
        EXPECT_EQ(PlayerService::Of<GachaService>().GetNumberOfGacha(GachaType::gear), isPaid ? 35 : 0) << seconds;
        EXPECT_EQ(owned >= 35, isPaid) << seconds;
        if (seconds > 3) EXPECT_TRUE(isPaid);
    }
}

TEST_F(Summons, ArePointedAtWhileTheyCanBePaid) {
    Open(20);
    for (const bool canPay : {false, true}) {
        if (canPay) SetGems(1000);
        game.Game().Interface().GetBelow<SheetSummon>()->ShowTutorialHand(-1, true, false).Forget();
        game.Play(0.5);
        EXPECT_EQ(TutorialHand::PointedWidget() != nullptr, canPay);
    }
}

TEST_F(Summons, HoldTheirBreathForWhatIsRareAndNew) {
    Open(0);
    const auto reveal = [&](RarityEnum rarity, bool isNew) {
        const ResourceItem item = gacha.DrawItems(GachaType::gear, {.rateRarityConfigs = {{rarity, 100}}}, 1).front();
        const double begun = game.Game().UnscaledNow();
        ModalGachaShowReward::Open({{{item, isNew}}}, false).Forget();
        EXPECT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_gacha_show_rewards/_tapToCloseObj"); }, 20));
        const double seconds = game.Game().UnscaledNow() - begun;
        game.Back();
        game.Play(1);
        return seconds;
    };
    const double usual = reveal(RarityEnum::rare, true);
    EXPECT_GT(reveal(RarityEnum::epic, true), usual + 1);
    EXPECT_GT(reveal(RarityEnum::mythic, true), usual + 1);
    EXPECT_NEAR(reveal(RarityEnum::mythic, false), usual, 0.1) << "he has one";
}

TEST_F(Summons, TurnAllCardsInAboutASecondAndThenGoOnByThemselvesUntilSomethingStopsThem) {
    Open(150 * 6 + 20);
    game.Tap("sheet_summon/_gachaElements[0]/_premiumGachaBtn/_spentButtonUI");
    EXPECT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_gacha_show_rewards/_tapToCloseObj"); }, 60));
    EXPECT_EQ(Gems(), 770);
    game.Tap("modal_gacha_show_rewards/_autoGachaBtn");
    game.Play(0.5);
    EXPECT_EQ(Gems(), 620);
    game.Tap("modal_gacha_show_rewards/_stopAutoGacheBtn");
    game.Play(20);
    EXPECT_EQ(Gems(), 620) << "stopped";
    game.Tap("modal_gacha_show_rewards/_autoGachaBtn");
    game.Play(0.5);
    game.Back();
    game.Play(20);
    EXPECT_EQ(Gems(), 470) << "its page has gone";
    int closed = 0;
    Sub(&closed, MessageId::close_pop_up_gacha_show_reward, [&](const Message&) { ++closed; });
    game.Tap("sheet_summon/_gachaElements[0]/_premiumGachaBtn/_spentButtonUI");
    EXPECT_TRUE(game.PlayUntil([&] { return game.IsShown("modal_gacha_show_rewards/_tapToCloseObj"); }, 60));
    game.Tap("modal_gacha_show_rewards/_autoGachaBtn");
    game.Play(60);
    EXPECT_EQ(Gems(), 20) << "nothing is left to pay with";
    EXPECT_TRUE(game.IsShown("modal_gacha_show_rewards/_normalGachaBtn"));
    game.Touch(engine::InputEvent::Kind::Down, {200, 1500});  // a tap anywhere closes the page
    game.Touch(engine::InputEvent::Kind::Up, {200, 1500});
    game.Play(1);
    EXPECT_EQ(closed, 1);
}

}  // namespace
