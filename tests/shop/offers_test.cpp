// Offers that open by themselves outside the shop, and what happens when the player declines one.
#include "economy/money_service.h"
#include "foundation/preferences.h"
#include "foundation/questions.h"
#include "heroes/hero_service.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "shop/offers/segment_service.h"
#include "shop/packs/shop_service.h"
#include "shop/passes/battle_pass_service.h"
#include "shop/purchases/iap_service.h"
#include "support/expect_error.h"
#include "support/game_test.h"
#include "uikit/turns.h"

namespace fs = std::filesystem;
namespace {

constexpr int64_t kChristmasEve = 1'798'070'400;  // 2026
int AmountOf(MoneyType money) { return PlayerService::Of<MoneyService>().GetMoney(money).GetValueInInteger(); }

class OfferTest : public testing::Test {
protected:
    void StartGame(DateTime now) {
        game.reset();
        game.emplace(GameTest::Options{.saves = folder / "saves", .cloud = folder / "cloud"});
        game->Device().clock = now;
        Asked().maxCampaignStage = [] { return 51001; };
        game->Start();
        PlayerService::Of<ShopService>().SetShowFirstPurchase(true);  // the offer for the first purchase has been shown already
    }
    void StartGame() { StartGame(game ? game->Device().clock : DateTime::FromUnixSeconds(kChristmasEve)); }
    void Wait(int days) { game->Device().clock = game->Device().clock + Duration::FromDays(days); }
    // Makes the cloud recommend these packs to the player, and lets the game read that.
    void RecommendPacks(const std::string& packs) {
        outside::Outside::Get()
            .cloud
            ->Write("recommend_system_kv", PlayerSaveLoadService::CurrentPlayerId(), engine::Value::Map{{"recommend_package", packs}},
                game->Game().Forever())
            .Forget();
        Combos().ReloadData().Forget();
        game->Play(0.1);
    }
    std::vector<std::string> OfferedPacks() {
        std::vector<std::string> ids;
        for (const ComboSegmentPackCsv* combo : Combos().GetPacks()) ids.push_back(combo->productId);
        return ids;
    }
    // The service that sells several packs for one price.
    SegmentService& Combos() { return PlayerService::Of<SegmentService>(); }
    // Goes to the home screen and closes all that other features have opened.
    void GoToHomeScreen() {
        UIService::CloseAllModals();
        UIService::CloseAllActivities(*ActivityContainer::TryFind(UiConstant::Activities)).Forget();
        Turns::Clear();
        game->Play(1);
        UIService::SetIsInMainMenu(true);
        Pub(nullptr, MessageId::on_in_main_menu, true);
    }
    using Ids = std::vector<std::string>;
    FreshFolder folder;
    std::optional<GameTest> game;
};

TEST_F(OfferTest, ASeasonShowsItselfOnceADay) {
    const std::string popup = "activity_christmas_suggest";
    StartGame();
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown(popup); }, 20));
    game->Play(1);
    game->Tap(popup + "/closeBtn");
    game->Play(5);
    EXPECT_FALSE(game->IsShown(popup));
    game->Kill();
    StartGame();
    game->Play(10);
    EXPECT_FALSE(game->IsShown(popup)) << "no is no, over a restart too";
    UIService::SetIsInMainMenu(false);
    Wait(1);
    game->Play(10);
    EXPECT_FALSE(game->IsShown(popup)) << "nobody sells anything in a dungeon";
    UIService::SetIsInMainMenu(true);
    EXPECT_TRUE(game->PlayUntil([&] { return game->IsShown(popup); }, 20));
    game->Play(1);
    game->Tap(popup + "/closeBtn");
    for (int i = 0; i < 2; ++i) PlayerService::Of<ShopService>().OnPurchaseShopBundles("bundle_christmas");
    Turns::Clear();
    Wait(1);
    game->Play(20);
    EXPECT_FALSE(game->IsShown(popup)) << "there is nothing left to buy";
}

// A sale begins while the game is open.
TEST_F(OfferTest, ASaleBeginsAtItsHour) {
    StartGame(DateTime::FromUnixSeconds(1'785'542'400));  // the first of August
    const auto sale = engine::Value::Map{{"pack_type", "halloween"}, {"start_time", "2026-08-01 06:00"}, {"duration", 86400}};
    outside::Outside::Get()
        .cloud
        ->Write("server_admin", "shop_bundle_start_time", engine::Value::Map{{"start_time_pack", engine::Value::Map{{"halloween", sale}}}},
            game->Game().Forever())
        .Forget();
    game->Play(0.1);
    StartGame();
    game->Play(5);
    EXPECT_FALSE(PlayerService::Of<ShopService>().HasOffer(PackType::halloween));
    game->Device().clock = DateTime::FromUnixSeconds(1'785'542'400 + 6 * 3600);
    game->Play(2);
    EXPECT_TRUE(PlayerService::Of<ShopService>().HasOffer(PackType::halloween));
}

TEST_F(OfferTest, FromTheEighthDayOnAComboIsOfferedToWhoeverComesHomeAfterAMinute) {
    const std::string popup = "activity_segment_suggest";
    StartGame(DateTime::FromUnixSeconds(1'785'542'400));  // no season is on in August
    game->Play(5);
    EXPECT_EQ(OfferedPacks(), Ids());
    Wait(7);
    game->Play(5);
    EXPECT_EQ(OfferedPacks(), Ids{"combo_growth"});
    GoToHomeScreen();
    game->Play(5);
    EXPECT_FALSE(game->IsShown(popup));
    game->Play(60);
    GoToHomeScreen();
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown(popup); }, 10));
    game->Play(1);
    game->Tap(popup + "/list/closeBtn");
    GoToHomeScreen();
    game->Play(5);
    EXPECT_FALSE(game->IsShown(popup));
    Wait(7);
    game->Play(5);
    EXPECT_EQ(OfferedPacks(), Ids{"combo_choice"});
}

TEST_F(OfferTest, AnOfferStaysAsItIsSeen) {
    const std::string page = "activity_segment_suggest";
    StartGame();
    RecommendPacks("combo_choice");
    UIService::OpenActivity(ActivityType::activity_segment_suggest);
    game->Play(1);
    const std::string seen = game->TextOf(page);
    ASSERT_FALSE(seen.empty());
    RecommendPacks("combo_growth");  // recommendations change at midnight
    game->Play(1);
    EXPECT_EQ(game->TextOf(page), seen);
    Singleton::Of<IAPService>().GiftCodeIAPPack("combo_choice_sale");
    game->Play(1);
    EXPECT_FALSE(game->IsShown(page)) << "what was in it is his";
}

TEST_F(OfferTest, TheClubsThanksComeOverTheOffersThatAreLeft) {
    StartGame();
    RecommendPacks("combo_comfort, combo_growth");
    UIService::OpenActivity(ActivityType::activity_segment_suggest);
    game->Play(1);
    Singleton::Of<IAPService>().GiftCodeIAPPack("combo_comfort_sale");
    game->Play(1);
    ASSERT_TRUE(game->IsShown("activity_segment_suggest"));
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("modal_pop_up_confirm/_buttonYes"); }, 10));
    game->Play(1);
    game->Tap("modal_pop_up_confirm/_buttonYes");
}

TEST_F(OfferTest, WhatWasChosenArrivesEvenIfTheStorePaysAtTheNextStart) {
    StartGame();
    const ExpectError expected("there is no combo \"nonsense\""), also("there is no combo \"\"");
    RecommendPacks("combo_choice, nonsense, combo_choice, , combo_growth");
    EXPECT_EQ(OfferedPacks(), (Ids{"combo_choice", "combo_growth"}));
    const ComboSegmentPackCsv& combo = *Combos().GetPacks().front();
    constexpr auto kPart = SegmentChildPackType::Customized;
    Combos().InitRewards();
    for (const MoneyType wish : {MoneyType::elder_stone, MoneyType::exp_shard}) {
        const auto open = Combos().FindUnchosenReward(combo);
        ASSERT_TRUE(open);
        const auto pool = Combos().GetCustomizeRewards(combo.productId, kPart, open->index);
        const auto item = std::ranges::find(pool, static_cast<int>(wish), &ResourceItem::ResourceId);
        ASSERT_NE(item, pool.end());
        Combos().ReplaceReward(combo.productId, kPart, open->index, *item);
        EXPECT_EQ(std::ranges::count(Combos().GetCustomizeRewards(combo.productId, kPart, 1), *item), 0) << "nothing twice";
    }
    EXPECT_FALSE(Combos().FindUnchosenReward(combo));
    Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
    GetSaveStore().Flush();
    fs::copy(folder / "saves", folder / "older", fs::copy_options::recursive);
    folder.Write("cloud/store.txt", "after = 90");
    Combos().Buy(combo, "a combo").Forget();
    game->Play(0.5);
    game->Tap("local_card/_yes");
    game->Play(5);
    EXPECT_EQ(OfferedPacks(), Ids{"combo_growth"}) << "one is on its way";
    const int stones = AmountOf(MoneyType::elder_stone), shards = AmountOf(MoneyType::exp_shard), gems = AmountOf(MoneyType::gem);
    for (const bool isOlder : {false, true}) {  // true: with an older copy of the saves, from before the player chose the rewards
        game->Kill();
        if (isOlder) fs::remove_all(folder / "saves"), fs::rename(folder / "older", folder / "saves");
        StartGame(game->Device().clock + Duration::FromSeconds(100));
        game->Play(3);
        EXPECT_EQ(AmountOf(MoneyType::elder_stone), stones + 10);
        EXPECT_EQ(AmountOf(MoneyType::exp_shard), shards + 70);
        EXPECT_EQ(AmountOf(MoneyType::gem), gems);
        EXPECT_EQ(OfferedPacks(), Ids{"combo_growth"});
    }
}

TEST_F(OfferTest, WithoutAChoiceTheFirstOfEachPoolComes) {
    StartGame();
    const int gems = AmountOf(MoneyType::gem), shards = AmountOf(MoneyType::exp_shard);
    Singleton::Of<IAPService>().GiftCodeIAPPack("combo_choice_sale");
    EXPECT_EQ(AmountOf(MoneyType::gem), gems + 200);
    EXPECT_EQ(AmountOf(MoneyType::exp_shard), shards + 70);
}

TEST_F(OfferTest, NobodyPaysForAPartThatHeHas) {
    StartGame();
    auto& heroes = PlayerService::Of<HeroService>();
    auto& season = PlayerService::Of<BattlePassService>();
    RecommendPacks("combo_company, combo_house");
    EXPECT_EQ(OfferedPacks(), (Ids{"combo_company", "combo_house"}));
    const ComboSegmentPackCsv& combo = *Combos().GetPacks().front();
    Combos().InitRewards();
    Combos().ReplaceReward(combo.productId, SegmentChildPackType::HeroPack, 0, {ResourceType::hero, 109, 1});
    Combos().Buy(combo, "a combo").Forget();
    game->Play(0.5);
    game->Tap("local_card/_yes");
    game->Play(3);
    EXPECT_TRUE(heroes.IsHeroOwned(109));
    EXPECT_TRUE(season.IsUnlockPremium());
    game->Tap("activity_preview_hero");  // closes the page that presents the new hero
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_show_rewards"));
    EXPECT_EQ(OfferedPacks(), Ids{"combo_house"});
    Singleton::Of<IAPService>().GiftCodeIAPPack("special_ultimate_guardian");
    EXPECT_EQ(OfferedPacks(), Ids());

    RecommendPacks("combo_clear_way");
    EXPECT_EQ(OfferedPacks(), Ids{"combo_clear_way"});
    folder.Write("cloud/store.txt", "after = 90");
    Combos().Buy(*Combos().GetPacks().front(), "a combo").Forget();
    game->Play(0.5);
    game->Tap("local_card/_yes");
    game->Play(1);
    EXPECT_TRUE(Singleton::Of<IAPService>().IsPurchasePending("special_remove_ads")) << "as a part of the combo";
}

}  // namespace
