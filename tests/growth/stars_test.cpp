#include "campaign/campaign_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "economy/resource_service.h"
#include "foundation/ui/ui_service.h"
#include "foundation/load_resource_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "heroes/hero_service.h"
#include "support/expect_error.h"
#include "support/game_test.h"

extern const ModalType modal_zodiac_main, modal_not_enough_zodiac_ticket;

namespace {

struct ZodiacTest : testing::Test {
    FreshFolder folder;
    GameTest::Options saved{.saves = folder / "saves", .cloud = folder / "cloud"};
    std::unique_ptr<GameTest> game = std::make_unique<GameTest>(saved);

    static ZodiacService& Stars() { return PlayerService::Of<ZodiacService>(); }
    static int Tickets() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::zodiac_ticket).GetValueInInteger(); }
    static void SetTickets(int number) {
        PlayerService::Of<MoneyService>().SetMoney(MoneyType::zodiac_ticket, BigNumber(UnitType::normal, number));
    }
    static double Attack() { return PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack).GetValueInDouble(); }
    static Zodiac::ZodiacConfigData& Config() { return const_cast<Zodiac::ZodiacConfigData&>(Stars().ZodiacConfig()); }
    void Open() {
        game->Start();
        PlayerService::Of<CampaignService>().CheatState(30405);
        UIService::OpenModal(modal_zodiac_main);
        game->Play(1);
    }
    void NextDay(int days = 1) {
        game->Device().clock = game->Device().clock + Duration::FromDays(days);
        Stars().CheckNewDay();
    }
};

}  // namespace

TEST_F(ZodiacTest, FourTicketsEveryMorningAndNeverMoreByWaiting) {
    EXPECT_EQ(Stars().GetZodiacLevel(), 0);
    EXPECT_EQ(Tickets(), 4);
    NextDay(5);
    EXPECT_EQ(Tickets(), 4);
    SetTickets(9);
    NextDay();
    EXPECT_EQ(Tickets(), 9);
    SetTickets(0);
    EXPECT_TRUE(Stars().CanWatchAdGetTicket());
    EXPECT_TRUE(Stars().OnWatchAdGetTicket().IsSuccess());
    EXPECT_TRUE(Stars().OnWatchAdGetTicket().IsSuccess());
    EXPECT_EQ(Stars().OnWatchAdGetTicket().LogicCode, static_cast<int>(LogicCode::ZODIAC_MAX_WATCH_AD_NUMBER));
    EXPECT_EQ(Tickets(), 2);
    Stars().OnPurchasePackBuff();
    NextDay();
    EXPECT_EQ(Tickets(), 6);
}

// The player chooses a copy from another device, last played days ago. The daily tickets go into the purse of that copy, not into the one that he
// gives up.
TEST_F(ZodiacTest, AnotherCopyOfThePlayerFindsTheDaysTicketsToo) {
    game->Start();
    SetTickets(9);
    PlayerSaveLoadService::Slot<PlayerMoneyCollection>("player_moneys").SaveData(std::make_shared<PlayerMoneyCollection>());
    PlayerSaveLoadService::Slot<PlayerZodiacCollection>("player_zodiac").SaveData(std::make_shared<PlayerZodiacCollection>());
    Pub(&game, MessageId::select_snapshot_finish, true);
    EXPECT_EQ(Tickets(), 4);
}

TEST_F(ZodiacTest, TheFirstTicketLightsTheFirstStarAndThereIsSomethingForIt) {
    const ResultCodeWithRewards first = Stars().OnRollZodiac(1);
    ASSERT_EQ(first.Rewards.size(), 1u);
    EXPECT_EQ(first.Rewards[0], ResourceItem(ResourceType::zodiac_star, 1, 1));
    EXPECT_EQ(Stars().GetPlayerStar(1)->Level, 1);
    EXPECT_EQ(Tickets(), 3);
    EXPECT_EQ(Stars().GetZodiacCurrentExpByMaxExp().first, 15);

    const auto accepted = Stars().GetItemIdStarCanEquip(1);
    ASSERT_FALSE(accepted.empty());
    PlayerService::Of<HeroService>().CheatLevelHero(101, 50);
    EXPECT_TRUE(Stars().CanNotificationInZodiacFunction());
    const double bare = Attack();
    EXPECT_TRUE(Stars().OnEquipItemToStar(1, accepted[0]).IsSuccess());
    EXPECT_GT(Attack(), bare);
    EXPECT_FALSE(Stars().CanNotificationInStar(1));
    EXPECT_EQ(Stars().OnEquipItemToStar(2, 1).LogicCode, static_cast<int>(LogicCode::ZODIAC_STAR_NOT_OWNED));
    EXPECT_EQ(Stars().OnEquipItemToStar(1, 9999).LogicCode, static_cast<int>(LogicCode::ZODIAC_NOT_HAVE_STAR_DATA));
    Stars().OnUnEquipItemFromStar(1);
    EXPECT_EQ(Attack(), bare);
    for (const int id : Config().GetStars(ZodiacType::aries)) {
        EXPECT_TRUE(Stars().GetZodiacEffects().empty()) << "a figure counts with its last star";
        Stars().OnReceiveZodiacStar(id, 1);
    }
    EXPECT_EQ(Stars().GetZodiacEffects(), (EffectList{Config().GetZodiacTypeBuffData(ZodiacType::aries)->GetEffectData()}))
        << "things or not";
}

TEST_F(ZodiacTest, TwentyTicketsBringTwentyFindsThatAGameKilledInBetweenKeeps) {
    Open();
    SetTickets(19);
    EXPECT_EQ(Stars().OnRollZodiac(20).LogicCode, static_cast<int>(LogicCode::NOT_ENOUGH_RESOURCES));
    SetTickets(20);
    game->Play(0.2);
    game->Tap("modal_zodiac_main/zodiacRollX20Btn");
    game->Play(0.5);
    EXPECT_EQ(Tickets(), 0);
    EXPECT_TRUE(game->IsShown("modal_zodiac_main/rollScene")) << "the lamps still look for them";
    EXPECT_FALSE(game->IsShown("modal_zodiac_show_rewards"));
    const int level = Stars().GetZodiacLevel();
    int copies = 0;
    for (int id = 1; id <= 60; ++id)
        if (const PlayerStar* star = Stars().GetPlayerStar(id)) copies += star->Level;
    EXPECT_GT(level, 2) << "300 experience";
    game->Play(3);  // until the draw is saved
    EXPECT_TRUE(game->IsShown("modal_zodiac_show_rewards"));
    game->Kill();
    game = std::make_unique<GameTest>(saved);
    game->Start();
    EXPECT_EQ(Stars().GetZodiacLevel(), level);
    for (int id = 1; id <= 60; ++id)
        if (const PlayerStar* star = Stars().GetPlayerStar(id)) copies -= star->Level;
    EXPECT_EQ(copies, 0);
}

TEST_F(ZodiacTest, WhoeverSkipsOrLeavesTheShowSeesTheFinds) {
    Open();
    const auto roll = [this](double seconds) {
        game->Tap("modal_zodiac_main/zodiacRollX1Btn");
        game->Play(seconds);
    };
    roll(0.4);
    game->Tap("modal_zodiac_main/rollScene");
    game->Play(0.6);
    EXPECT_TRUE(game->IsShown("modal_zodiac_show_rewards"));
    game->Tap("modal_zodiac_show_rewards/skipAnim");
    game->Back();
    game->Play(0.6);
    roll(0);
    roll(0.5);
    EXPECT_TRUE(game->IsShown("modal_zodiac_show_rewards")) << "without the lamps";
    EXPECT_EQ(Tickets(), 2) << "the second tap came too soon to pay for what nobody sees";
    game->Tap("modal_zodiac_show_rewards/skipAnim");
    game->Back();
    game->Play(0.6);
    roll(0.4);
    EXPECT_FALSE(game->IsShown("modal_zodiac_show_rewards"));
    game->Back();
    game->Play(1);
    EXPECT_FALSE(game->IsShown("modal_zodiac_main"));
    EXPECT_TRUE(game->IsShown("modal_zodiac_show_rewards"));
}

TEST_F(ZodiacTest, WithoutATicketThereAreTwoSketchesThenThePacksThatHoldTickets) {
    Open();
    SetTickets(0);
    game->Play(0.2);
    EXPECT_TRUE(game->IsShown("modal_zodiac_main/zodiacRollAdBtn"));
    EXPECT_FALSE(game->IsShown("modal_zodiac_main/zodiacRollX1Btn"));
    while (Stars().OnWatchAdGetTicket().IsSuccess()) {}
    SetTickets(0);
    game->Play(0.2);
    game->Tap("modal_zodiac_main/zodiacRollX1Btn");
    game->Play(1);
    ASSERT_TRUE(game->IsShown("modal_not_enough_zodiac_ticket"));
    for (const char* pack : {"packs[0]", "packs[1]", "starPack"})
        EXPECT_TRUE(game->IsShown(std::string("modal_not_enough_zodiac_ticket/") + pack + "/purchaseBtn")) << pack;
    Stars().OnPurchasePackBuff();
    game->Back();
    game->Play(0.5);
    UIService::OpenModal(modal_not_enough_zodiac_ticket);
    game->Play(1);
    EXPECT_FALSE(game->IsShown("modal_not_enough_zodiac_ticket/starPack")) << "it is sold once";
}

TEST_F(ZodiacTest, AThousandTicketsKeepToTheChancesOnTheHelpPage) {
    Stars().OnReceiveZodiacStar(1, 1);
    SetTickets(1000);
    std::map<std::string, int> found;
    for (int i = 0; i < 1000; ++i)
        for (const ResourceItem& item : Stars().OnRollZodiac(1).Rewards)
            ++found[item.ResourceType == ResourceType::zodiac_star ? std::string(engine::EnumName(Stars().GetStarRarity(item.ResourceId)))
                                                                   : item.GetKeyCheckSame()];
    for (const ZodiacRollRateCsv& row : Config().rollRates) {
        const double chance = row.rate / Config().GetTotalRate();
        const bool isStar = row.reward.resourceType == ResourceType::zodiac_star_random;
        const std::string name = isStar ? std::string(engine::EnumName(static_cast<RarityEnum>(row.reward.resourceId)))
                                        : row.reward.ToResourceItem().GetKeyCheckSame();
        EXPECT_NEAR(found[name], 1000 * chance, 4 * std::sqrt(1000 * chance * (1 - chance))) << name;
    }
}

TEST_F(ZodiacTest, FullStarsAreNoLongerDrawnButMayStillBeGiven) {
    for (const int id : Config().GetStarsByRarity(RarityEnum::common)) Stars().OnReceiveZodiacStar(id, 120);
    SetTickets(200);
    for (int i = 0; i < 200; ++i)
        for (const ResourceItem& item : Stars().OnRollZodiac(1).Rewards)
            if (item.ResourceType == ResourceType::zodiac_star) ASSERT_NE(Stars().GetStarRarity(item.ResourceId), RarityEnum::common);
    const auto given = ResourceService::GetRewardConverted({{ResourceType::zodiac_star_random, static_cast<int>(RarityEnum::common), 3}});
    ASSERT_EQ(given.size(), 3u);
    for (const ResourceItem& star : given) EXPECT_EQ(Stars().GetStarRarity(star.ResourceId), RarityEnum::common);

    SetTickets(5);
    Config().rollRates.clear();
    const ExpectError expected("there is nothing to draw");
    EXPECT_FALSE(Stars().OnRollZodiac(2).IsSuccess());
    EXPECT_EQ(Tickets(), 5) << "noticed before it was paid";
}

TEST_F(ZodiacTest, NothingIsFoundAfterTheSearchWasSkipped) {
    Open();
    game->Tap("modal_zodiac_main/zodiacRollX1Btn");
    game->Play(1.25);
    ASSERT_FALSE(game->IsShown("modal_zodiac_main/foundLight"));
    game->Tap("modal_zodiac_main/rollScene");
    for (int i = 0; i < 20; ++i) {
        game->Play(0.02);
        EXPECT_FALSE(game->IsShown("modal_zodiac_main/foundLight")) << i;
    }
}
