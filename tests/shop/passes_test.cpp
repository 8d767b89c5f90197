// Tests of the two battle passes: the season pass and the flame pass.
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/questions.h"
#include "heroes/hero_service.h"
#include "playerdata/player_auth_service.h"
#include "shop/packs/shop_service.h"
#include "shop/passes/battle_pass_service.h"
#include "shop/passes/flame_born_pass_service.h"
#include "shop/purchases/iap_service.h"
#include "support/game_test.h"
#include "support/close_all_views.h"
#include "uikit/buttons.h"
#include "uikit/turns.h"

extern const ModalType modal_battle_pass, modal_battle_pass_purchase, modal_flame_born_pass_purchase;

namespace {

constexpr auto kFree = PassTrack::normal, kPremium = PassTrack::premium, kPlus = PassTrack::premium_plus;
constexpr auto kLocked = PassRewardState::locked, kNotReached = PassRewardState::not_claimable, kReady = PassRewardState::claimable,
               kTaken = PassRewardState::claimed;

HeroService& Heroes() { return PlayerService::Of<HeroService>(); }
int Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger(); }
// Gives the player the experience in a pass that so many daily quests bring.
void Claim(ResourceType quest, int times) {
    while (times--) ResourceService::Add({quest, 0, 1}, EarnSource::daily_quest, "");
}

class PassTest : public testing::Test {
protected:
    PassTest() { Begin(); }
    void Begin() {
        const DateTime now = game ? game->Device().clock : DateTime::FromUnixSeconds(1'780'000'000);
        game.reset();
        game.emplace(GameTest::Options{.saves = folder / "saves", .cloud = folder / "cloud"});
        game->Device().clock = now;
        Asked().maxCampaignStage = [] { return 51001; };
        PlayerSaveLoadService::AuthCollection().SaveData(PlayerAuthHelper::CreateNewPlayerAuth());
    }
    // Starts the game and closes all views that would open before a pass.
    void StartWithoutOpenViews() {
        game->Start();
        game->Play(3);
        PlayerService::Of<ShopService>().SetShowFirstPurchase(true);
        UIService::CloseAllActivities(*ActivityContainer::TryFind(UiConstant::Activities)).Forget();
        Turns::Clear();
        game->Play(1);
    }
    void Wait(int days) { game->Device().clock = game->Device().clock + Duration::FromDays(days); }
    BattlePassService& Season() { return PlayerService::Of<BattlePassService>(); }
    FlameBornPassService& Flame() { return PlayerService::Of<FlameBornPassService>(); }
    void Buy(const char* product) { Singleton::Of<IAPService>().GiftCodeIAPPack(product); }
    FreshFolder folder;
    std::optional<GameTest> game;
};

TEST_F(PassTest, QuestsFillThem) {
    Season().PrepareToEnter();
    Claim(ResourceType::battle_pass_exp, 8 * 28);
    EXPECT_EQ(Season().GetLevel(), 29);
    Claim(ResourceType::battle_pass_exp, 8);
    EXPECT_EQ(Season().GetLevel(), 30);
    Claim(ResourceType::flame_born_pass_exp, 10 * 58);
    EXPECT_EQ(Flame().GetLevel(), 30);
    EXPECT_FALSE(Asked().canBattlePassLevelUp() || Asked().canFlameBornPassLevelUp());

    const struct {
        int level, exp, gain, toLevel, toExp;
    } steps[] = {{29, 150, 1000, 30, 150}, {3, 190, 20, 4, 10}, {3, 0, 199, 3, 199}};
    for (const auto& s : steps) {
        Season().CheatLevel(29);
        Season().AddExp(200 - Season().GetExp());  // raises the pass to its last level, with no experience left over
        Season().CheatLevel(s.level);
        Season().AddExp(s.exp);
        Season().AddExp(s.gain);
        EXPECT_EQ(Season().GetLevel(), s.toLevel) << s.level;
        EXPECT_EQ(Season().GetExp(), s.toExp) << s.level;
    }
}

TEST_F(PassTest, OneTapTakesAllThatIsReachedAndOpen) {
    Season().PrepareToEnter();
    Season().CheatLevel(12);
    EXPECT_EQ(Season().GetRewardState(kFree, 12), kReady);
    EXPECT_EQ(Season().GetRewardState(kFree, 13), kNotReached);
    EXPECT_EQ(Season().GetRewardState(kPremium, 1), kLocked);
    EXPECT_EQ(Season().OnClaimReward(kPremium, 1), LogicCode::EVENT_BATTLE_PASS_NOT_PURCHASE_PREMIUM);
    EXPECT_EQ(Season().OnClaimReward(kFree, 13), LogicCode::EVENT_BATTLE_PASS_NOT_UNLOCK_ENOUGH_LEVEL);
    const int gems = Gems();
    EXPECT_TRUE(Season().OnClaimReward(kFree, 1).IsSuccess());
    EXPECT_EQ(Season().OnClaimReward(kFree, 1), LogicCode::EVENT_BATTLE_PASS_ALREADY_CLAIMED_REWARD);
    EXPECT_GT(Gems(), gems);
    EXPECT_EQ(Season().GetFirstRewardClaimableAtLevel(), 2);
    Season().OnClaimAllRewards();
    EXPECT_FALSE(Season().IsHaveClaimableReward());

    Buy("battle_pass_premium");
    EXPECT_TRUE(Season().IsHaveClaimableReward());
    const int hero = Season().GetHero();
    EXPECT_EQ(hero, 106);
    Season().OnClaimAllRewards();
    EXPECT_TRUE(Heroes().IsHeroOwned(hero));
    // The home screen calls PrepareToEnter() when the player gets a hero. The hero that he has just claimed must stay the season's reward,
    // and must not be given again.
    Season().PrepareToEnter();
    EXPECT_EQ(Season().GetHero(), hero);
    EXPECT_EQ(Season().GetResourceItem(kPremium, 1), ResourceItem(ResourceType::hero, hero, 1));
    const int after = Gems();
    Season().OnClaimAllRewards();
    EXPECT_EQ(Gems(), after);
}

TEST_F(PassTest, ASingleClaimOfTheHeroKeepsHim) {
    Season().PrepareToEnter();
    Buy("battle_pass_premium");
    Sub(this, MessageId::on_earn_hero, [this](const Message&) { Season().PrepareToEnter(); });
    EXPECT_TRUE(Season().OnClaimReward(kPremium, 1).IsSuccess());
    EXPECT_EQ(Season().GetHero(), 106);
}

TEST_F(PassTest, TheSeasonsHeroCanBeSwappedUntilHeIsTaken) {
    Season().PrepareToEnter();
    EXPECT_EQ(Season().OnChangeHero(101), LogicCode::EVENT_BATTLE_PASS_HERO_NOT_HAVE_TO_CHANGE);
    EXPECT_TRUE(Season().OnChangeHero(109).IsSuccess());
    EXPECT_TRUE(Asked().isHeroInBattlePass(109));
    Heroes().OnEarnNewHero(109);  // the player gets this hero in another way
    EXPECT_EQ(Season().GetResourceItem(kPremium, 1).ResourceType, ResourceType::money);
    Season().PrepareToEnter();
    EXPECT_FALSE(Heroes().IsHeroOwned(Season().GetHero()));
    Buy("battle_pass_premium");
    EXPECT_TRUE(Season().CanShowSwapHero());
    Season().OnClaimAllRewards();
    EXPECT_FALSE(Season().CanShowSwapHero());
}

TEST_F(PassTest, NobodyIsPromisedAHeroWhomHeHas) {
    StartWithoutOpenViews();
    Season().PrepareToEnter();
    const auto says = [this] {
        UIService::OpenModal(modal_battle_pass);
        game->Play(1);
        const std::string offer = game->TextOf("modal_battle_pass/offerTxt");
        UIService::CloseAllModals();
        UIService::OpenModal(modal_battle_pass_purchase);
        game->Play(1);
        const std::string packs = game->TextOf("modal_battle_pass_purchase");
        UIService::CloseAllModals();
        game->Play(1);
        return offer + " " + packs;
    };
    EXPECT_NE(says().find(Localized("pack_battle_pass_premium_1")), std::string::npos);
    for (const int hero : Season().GetHeroListToSwap()) Heroes().OnEarnNewHero(hero);
    const std::string words = says();
    EXPECT_EQ(words.find(Localized("pass_golden_offer")), std::string::npos) << words;
    EXPECT_EQ(words.find(Localized("pack_battle_pass_premium_1")), std::string::npos) << words;
    EXPECT_NE(words.find(Localized("pass_golden_offer_gems")), std::string::npos) << words;
    EXPECT_NE(words.find(Localized("pack_battle_pass_premium_1_gems")), std::string::npos) << words;
}

TEST_F(PassTest, WhoseCandleHasBurntDownIsPromisedNoLevels) {
    StartWithoutOpenViews();
    const auto promisesLevels = [this](const char* pack) {
        UIService::OpenModal(modal_flame_born_pass_purchase);
        game->Play(1);
        const std::string packs = game->TextOf("modal_flame_born_pass_purchase");
        UIService::CloseAllModals();
        game->Play(1);
        return packs.find(Localized(pack)) != std::string::npos;
    };
    EXPECT_TRUE(promisesLevels("pack_flame_born_pass_premium_plus_1"));
    Flame().CheatLevel(30);
    EXPECT_FALSE(promisesLevels("pack_flame_born_pass_premium_plus_1"));
    Buy(FlameBornPassService::PREMIUM_PRODUCT_ID);
    EXPECT_FALSE(promisesLevels("pack_flame_born_pass_premium_plus_discount_1"));
}

TEST_F(PassTest, ASeasonEndsAfterThirtyDaysAndStartsAnew) {
    Season().PrepareToEnter();
    Buy("battle_pass_premium");
    Season().CheatLevel(7);
    const int hero = Season().GetHero();
    Wait(29);
    Season().PrepareToEnter();
    EXPECT_EQ(Season().GetLevel(), 7);
    Wait(1);
    int ends = 0;
    Sub(this, MessageId::battle_pass_new_season, [&ends](const Message&) { ++ends; });
    Season().UpdateRealTime(1);
    EXPECT_EQ(ends, 1);
    EXPECT_TRUE(Season().PrepareToEnter().IsSuccess());
    EXPECT_EQ(Season().GetLevel(), 1);
    EXPECT_NE(Season().GetHero(), hero);
    EXPECT_FALSE(Season().IsUnlockPremium());
    EXPECT_EQ(Season().GetSeasonEnd(), TimeService::TodayMidnight() + Duration::FromDays(30));
}

TEST_F(PassTest, WhoIsAwayAsTheSeasonEndsGetsWhatHeHadReached) {
    StartWithoutOpenViews();
    Season().PrepareToEnter();
    Buy("battle_pass_premium");
    game->Play(3);
    // Closes the page with the present for the first purchase.
    UIService::CloseAllActivities(*ActivityContainer::TryFind(UiConstant::Activities)).Forget();
    Season().CheatLevel(7);
    EXPECT_TRUE(Season().OnClaimReward(kFree, 2).IsSuccess());
    const int hero = Season().GetHero(), gems = Gems();
    Wait(47);
    Sub(this, MessageId::on_earn_hero, [this](const Message&) { Season().PrepareToEnter(); });
    Season().PrepareToEnter();
    EXPECT_TRUE(Heroes().IsHeroOwned(hero));
    const int after = Gems();
    EXPECT_GT(after, gems);
    EXPECT_EQ(Season().GetLevel(), 1);
    EXPECT_FALSE(Heroes().IsHeroOwned(Season().GetHero()));
    Season().PrepareToEnter();
    EXPECT_EQ(Gems(), after);
    for (game->Play(1); game->IsShown("activity_preview_hero"); game->Play(1)) game->Back();  // closes the page that presents the new hero
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("modal_show_rewards"); }, 5));
    EXPECT_EQ(game->TextOf("modal_show_rewards/why"), Localized("pass_rest"));
}

// Seasons run from the first day on, but the pass opens only later in the campaign.
TEST_F(PassTest, WhoHasNotOpenedItYetHearsOfNoSeason) {
    Asked().maxCampaignStage = [] { return 10110; };
    for (int season = 0; season < 3; ++season) {
        Season().PrepareToEnter();
        Wait(31);
    }
    EXPECT_EQ(Gems(), 0);
}

TEST_F(PassTest, WhatIsPaidAfterTheEndCountsForTheNextSeason) {
    Season().PrepareToEnter();
    Wait(31);
    Buy("battle_pass_premium");
    Season().PrepareToEnter();
    EXPECT_TRUE(Season().IsUnlockPremium());
    // A payment after the end also opens a season if the player has all heroes by then.
    Wait(31);
    for (const BattlePassHeroCsv& row : Season().GetTable().heroes) Heroes().OnEarnNewHero(row.heroId);
    EXPECT_EQ(Season().PrepareToEnter(), LogicCode::EVENT_BATTLE_PASS_ALREADY_OWNED_ALL_HEROES);
    Buy("battle_pass_premium");
    EXPECT_TRUE(Season().PrepareToEnter().IsSuccess());
    EXPECT_TRUE(Season().IsUnlockPremium());
}

// Several payments can arrive at once, when an older copy of the game was put back. Each of them opens one season.
TEST_F(PassTest, EachPaymentOpensASeason) {
    for (int i = 0; i < 3; ++i) Buy("battle_pass_premium");
    for (const bool isOpen : {true, true, true, false}) {
        Season().PrepareToEnter();
        EXPECT_EQ(Season().IsUnlockPremium(), isOpen);
        Wait(31);
    }
}

// The second payment was still unused when the player got the last hero of the pass.
TEST_F(PassTest, APaidSeasonComesEvenIfThePlayerOwnsAllHeroes) {
    for (int i = 0; i < 2; ++i) Buy("battle_pass_premium");
    for (const BattlePassHeroCsv& row : Season().GetTable().heroes) Heroes().OnEarnNewHero(row.heroId);
    Wait(31);
    EXPECT_TRUE(Season().PrepareToEnter().IsSuccess());
    EXPECT_TRUE(Season().IsUnlockPremium());
    Wait(31);
    EXPECT_EQ(Season().PrepareToEnter(), LogicCode::EVENT_BATTLE_PASS_ALREADY_OWNED_ALL_HEROES);
}

// The player has two copies of his game and chooses the one in which the season is over. In the other he has paid for the present season. Both
// contain the first payment.
TEST_F(PassTest, WhatWasReachedIsNotLostWithTheChoiceOfACopy) {
    Buy("battle_pass_premium");
    Season().CheatLevel(10);
    Wait(31);
    const auto chosen = PlayerSaveLoadService::Slot<PlayerBattlePassCollection>("player_battle_pass").GetSnapshot();
    PlayerBattlePassCollection other;
    other.PaidSeasons = chosen->PaidSeasons;
    other.TimeRefreshNewSeason = TimeService::CurrentTime() + Duration::FromDays(9);
    other.PaidSeasons.push_back({{"other", TimeService::CurrentTime()}, "battle_pass_premium", other.TimeRefreshNewSeason});
    const int hero = Season().GetHero();
    EXPECT_TRUE(chosen->Join(other));
    EXPECT_FALSE(chosen->Join(other));
    for (const bool isOpen : {true, false}) {
        Season().PrepareToEnter();
        EXPECT_TRUE(Heroes().IsHeroOwned(hero));
        EXPECT_EQ(Season().IsUnlockPremium(), isOpen);
        Wait(31);
    }
}

// There are two copies of the player's saved game. In the one that he does not choose, a payment arrived a month late and opened the present
// season. In the one that he chooses, the season that he paid for is over.
TEST_F(PassTest, ALatePaymentIsNotSpentOnASeasonThatIsOver) {
    for (const auto& [level, isOpen] : {std::pair(1, true), {10, false}}) {
        Begin();
        Buy("battle_pass_premium");
        Season().CheatLevel(level);
        Wait(31);
        const auto chosen = PlayerSaveLoadService::Slot<PlayerBattlePassCollection>("player_battle_pass").GetSnapshot();
        PlayerBattlePassCollection other;
        other.TimeRefreshNewSeason = TimeService::CurrentTime() + Duration::FromDays(29);
        other.PaidSeasons = chosen->PaidSeasons;
        ASSERT_EQ(chosen->PaidSeasons.size(), 1);
        other.PaidSeasons[0].End = other.TimeRefreshNewSeason;
        EXPECT_EQ(chosen->Join(other), isOpen);
        Season().PrepareToEnter();
        EXPECT_EQ(Season().IsUnlockPremium(), isOpen) << "level " << level;
    }
}

TEST_F(PassTest, WhatAnOlderGameHadPaidOpensAsManySeasons) {
    const auto record = std::make_shared<PlayerBattlePassCollection>();
    engine::Value saved = engine::ToValue(*record);
    saved.Set("season_index", 0);
    saved.Set("time_refresh_season", TimeService::TodayMidnight() + Duration::FromDays(9));
    for (const char* packs : {"purchased_packs", "packs_ahead"}) saved.Set(packs, engine::Value::List{"battle_pass_premium"});
    engine::LoadValue(*record, saved);
    PlayerSaveLoadService::Slot<PlayerBattlePassCollection>("player_battle_pass").SaveData(record);
    for (const bool isOpen : {true, true, false}) {
        Season().UpdatePlayerCollection();
        Season().PrepareToEnter();
        EXPECT_EQ(Season().IsUnlockPremium(), isOpen);
        Wait(31);
    }
}

// The player opens the pass while his clock is wrong for a moment.
TEST_F(PassTest, AMomentOfAnotherClockChangesNoGoldenSide) {
    const auto expectOpen = [this](bool isOpen) {
        for (const int days : {-365, -40, 40, 365}) {
            Wait(days);
            Season().PrepareToEnter();
            Wait(-days);
            Season().PrepareToEnter();
            EXPECT_EQ(Season().IsUnlockPremium(), isOpen) << days;
        }
    };
    for (int season = 0; season < 2; ++season) {
        Season().PrepareToEnter();
        Wait(31);
    }
    Buy("battle_pass_premium");
    expectOpen(true);
    Wait(31);
    Season().PrepareToEnter();
    expectOpen(false);
}

TEST_F(PassTest, AClockThatWasAheadMakesNoSeasonOfMonths) {
    Wait(200);
    Season().PrepareToEnter();
    Wait(-200);
    Season().PrepareToEnter();
    EXPECT_LE(Season().GetRemainTimeToEndSeason().Days(), 30);
    Season().CheatLevel(4);
    Wait(29);
    Season().PrepareToEnter();
    EXPECT_EQ(Season().GetLevel(), 4);
    Wait(1);
    Season().PrepareToEnter();
    EXPECT_EQ(Season().GetLevel(), 1) << "the next one has begun";
}

// A player who has all heroes gets no further season: the button to the passes disappears when the present one is over.
TEST_F(PassTest, TheWayToThemComesBackWithTheClock) {
    StartWithoutOpenViews();
    Buy("flame_born_pass_premium_plus");
    Flame().CheatLevel(Pass::MAX_LEVEL);
    Flame().OnClaimAllRewards();
    for (const BattlePassHeroCsv& row : Season().GetTable().heroes) Heroes().OnEarnNewHero(row.heroId);
    CloseAllViews(*game);
    EXPECT_TRUE(game->IsShown("battlePassBtn"));
    Wait(365);
    game->Play(3);
    EXPECT_FALSE(game->IsShown("battlePassBtn"));
    Wait(-365);
    game->Play(3);
    EXPECT_TRUE(game->IsShown("battlePassBtn"));
}

TEST_F(PassTest, AClockThatWasAheadTakesNothingThatWasPaid) {
    Season().PrepareToEnter();
    Season().CheatLevel(20);
    Wait(40);
    Season().PrepareToEnter();
    EXPECT_EQ(Season().GetLevel(), 1);
    Buy("battle_pass_premium");  // a pass that is bought while the clock is ahead must not be lost either
    Wait(-40);
    Season().PrepareToEnter();
    EXPECT_EQ(Season().GetLevel(), 20);
    EXPECT_TRUE(Season().IsUnlockPremium());
    Wait(300);
    Season().PrepareToEnter();
    Buy("battle_pass_premium");
    Wait(-300);
    Season().PrepareToEnter();
    EXPECT_EQ(Season().GetLevel(), 20);
    Wait(30);
    Season().PrepareToEnter();
    EXPECT_EQ(Season().GetLevel(), 1);
    EXPECT_TRUE(Season().IsUnlockPremium()) << "this one was open already: it opens the next";
    Wait(30);
    Season().PrepareToEnter();
    EXPECT_FALSE(Season().IsUnlockPremium());
}

// The clock was ahead for a moment in the copy with the purchase. Then the player chooses the copy without it.
TEST_F(PassTest, AClockThatWasAheadLosesNoPurchaseWithTheChoiceOfACopy) {
    PlayerBattlePassCollection chosen;
    Buy("battle_pass_premium");
    for (const int days : {40, -40}) {
        Wait(days);
        Season().PrepareToEnter();
    }
    ASSERT_TRUE(Season().IsUnlockPremium());
    chosen.TimeRefreshNewSeason = Season().GetSeasonEnd();
    EXPECT_TRUE(chosen.Join(*PlayerSaveLoadService::Slot<PlayerBattlePassCollection>("player_battle_pass").GetSnapshot()));
    EXPECT_TRUE(chosen.OpenPremiumTrack());
    EXPECT_EQ(chosen.PurchasedPacks.size(), 1);
}

// The player has claimed rewards of the season that he paid for. Then he turns the clock back to the season before it.
TEST_F(PassTest, APurchaseThatHasBroughtRewardsOpensNoEarlierSeason) {
    Season().PrepareToEnter();
    Wait(31);
    Season().PrepareToEnter();
    Buy("battle_pass_premium");
    EXPECT_TRUE(Season().OnClaimReward(kPremium, 1).IsSuccess());
    for (const auto& [days, isOpen] : {std::pair(-31, false), {31, true}}) {
        Wait(days);
        Season().PrepareToEnter();
        EXPECT_EQ(Season().IsUnlockPremium(), isOpen) << days;
        Season().OnClaimAllRewards();
    }
}

// The player has paid and claimed while the clock was ahead. The season that begins after the present one is his.
TEST_F(PassTest, WhatWasPaidAndClaimedAheadStillOpensASeason) {
    Season().PrepareToEnter();
    Wait(40);
    Buy("battle_pass_premium");
    EXPECT_TRUE(Season().OnClaimReward(kPremium, 1).IsSuccess());
    Wait(-40);
    Season().PrepareToEnter();
    Wait(31);
    Season().PrepareToEnter();
    EXPECT_TRUE(Season().IsUnlockPremium());
}

TEST_F(PassTest, ASeasonThatBeganAheadAndIsOverDoesNotComeBack) {
    Wait(50);
    Season().PrepareToEnter();
    Wait(-50);
    for (int season = 0; season < 4; ++season) {
        Season().PrepareToEnter();
        EXPECT_EQ(Season().GetLevel(), 1) << season;
        Season().CheatLevel(30);
        Wait(30);
    }
}

TEST_F(PassTest, AClockThatIsBehindForAWhileEndsNoSeason) {
    Season().PrepareToEnter();
    Buy("battle_pass_premium");
    Wait(10);
    Wait(-400);
    Season().PrepareToEnter();
    EXPECT_TRUE(Season().IsUnlockPremium());
    EXPECT_LE(Season().GetRemainTimeToEndSeason().Days(), 30);
    Wait(401);
    Season().PrepareToEnter();
    EXPECT_TRUE(Season().IsUnlockPremium());
    EXPECT_EQ(Season().GetRemainTimeToEndSeason().Days(), 18);
}

TEST_F(PassTest, PlusCostsWhoHasPremiumTheDifferenceAndBurnsFiveLevels) {
    const auto offered = [this] {
        std::vector<std::string> products;
        for (const PassPackCsv& pack : Flame().GetPacks())
            if (Flame().IsOffered(pack.gameProductId) && !Flame().IsSold(pack.gameProductId)) products.push_back(pack.gameProductId);
        return products;
    };
    using F = FlameBornPassService;
    EXPECT_EQ(offered(), (std::vector<std::string>{F::PREMIUM_PRODUCT_ID, F::PREMIUM_PLUS_PRODUCT_ID}));
    Flame().CheatLevel(28);
    Buy(F::PREMIUM_PRODUCT_ID);
    EXPECT_EQ(Flame().GetLevel(), 28);
    EXPECT_EQ(offered(), (std::vector<std::string>{F::PREMIUM_PLUS_DISCOUNT_PRODUCT_ID}));
    const auto price = [](const char* product) { return Singleton::Of<IAPService>().GetBasePriceFromCsv(product); };
    EXPECT_NEAR(price(F::PREMIUM_PLUS_DISCOUNT_PRODUCT_ID), price(F::PREMIUM_PLUS_PRODUCT_ID) - price(F::PREMIUM_PRODUCT_ID), 0.001);
    EXPECT_EQ(Flame().GetRewardState(kPlus, 1), kLocked);
    Buy(F::PREMIUM_PLUS_DISCOUNT_PRODUCT_ID);
    EXPECT_EQ(Flame().GetLevel(), 30);
    EXPECT_TRUE(offered().empty());
    EXPECT_EQ(Flame().GetRewardState(kPlus, 30), kReady);
    EXPECT_TRUE(Flame().PrepareToEnter().IsSuccess());
    bool isTold = false;
    Sub(this, MessageId::flame_born_pass_claimed_all_rewards, [&isTold](const Message&) { isTold = true; });
    Flame().OnClaimAllRewards();
    EXPECT_EQ(Flame().GetRewardState(kPlus, 30), kTaken);
    EXPECT_TRUE(isTold && Heroes().IsHeroOwned(111));
    EXPECT_EQ(Flame().PrepareToEnter(), LogicCode::FLAME_BORN_PASS_CLAIMED_ALL_REWARD);
}

TEST_F(PassTest, AClaimIsSavedWithWhatItBroughtOrNotAtAll) {
    game->Start();
    game->Play(3);
    Season().CheatLevel(6);
    game->Play(5);
    const int gems = Gems();
    Season().OnClaimAllRewards();
    const int after = Gems();
    game->Kill();  // before the next save
    Begin();
    game->Start();
    EXPECT_EQ(Gems(), gems);
    EXPECT_EQ(Season().GetRewardState(kFree, 6), kReady);
    Season().OnClaimAllRewards();
    game->Play(8);
    game->Kill();
    Begin();
    game->Start();
    EXPECT_GE(Gems(), after);
    EXPECT_EQ(Season().GetRewardState(kFree, 6), kTaken);
}

TEST_F(PassTest, NothingElseOfAPassIsSoldWhileOnePurchaseIsOnItsWay) {
    game->Start();
    game->Play(3);
    UIService::CloseAllActivities(*ActivityContainer::TryFind(UiConstant::Activities)).Forget();
    Turns::Clear();
    folder.Write("cloud/store.txt", "after = 90");
    UIService::OpenModal(modal_battle_pass_purchase);
    game->Play(1);
    const auto card = [](int i) { return "modal_battle_pass_purchase/packs[" + std::to_string(i) + "]/purchaseBtn"; };
    game->Tap(card(0));
    game->Play(0.5);
    game->Tap("local_card/_yes");
    game->Play(2);
    for (const int i : {0, 1}) EXPECT_FALSE(game->Find<BaseButtonUI>(card(i))->interactable) << i;
    game->Device().clock = game->Device().clock + Duration::FromSeconds(90);
    game->Play(3);
    EXPECT_TRUE(Season().IsUnlockPremium());
    EXPECT_EQ(game->Find<BaseButtonUI>(card(1))->_buttonNameTxt->Get(), "Open already");
}

TEST_F(PassTest, TheFlameShowsItselfOnceHoweverManyPagesWereClosed) {
    StartWithoutOpenViews();
    for (int i = 0; i < 3; ++i) Pub(nullptr, MessageId::close_activity);
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("modal_flame_born_pass"); }, 20));
    game->Play(2);
    while (UIService::GetModalCountActive(UiConstant::Modals) > 0) {
        UIService::CloseAllModals();
        game->Play(1);
    }
    game->Play(15);
    EXPECT_FALSE(game->IsShown("modal_flame_born_pass"));
}

TEST_F(PassTest, TheFlameFollowsAPageThatWasClosedOrDoesNotCome) {
    StartWithoutOpenViews();
    Pub(nullptr, MessageId::close_activity);
    for (int i = 0; i < 20; ++i) {  // the player taps on other things meanwhile
        game->Touch(engine::InputEvent::Kind::Down, {540, 1500});
        game->Play(0.1);
        game->Touch(engine::InputEvent::Kind::Up, {540, 1500});
        game->Play(1);
    }
    game->Play(30);
    EXPECT_FALSE(game->IsShown("modal_flame_born_pass")) << "out of the blue";
    Pub(nullptr, MessageId::close_activity);
    EXPECT_TRUE(game->PlayUntil([&] { return game->IsShown("modal_flame_born_pass"); }, 5));
}

// The page of the pass opens by itself when the feature opens, after a page that shows the season's hero. A tap on any reward that can be
// claimed claims all of them.
TEST_F(PassTest, OpensByItselfAndPaysAtATap) {
    StartWithoutOpenViews();
    Season().CheatLevel(3);
    Pub(nullptr, MessageId::unlock_feature_has_new_unlocked, std::vector{FeatureType::battle_pass});
    ASSERT_TRUE(game->PlayUntil([&] { return game->IsShown("modal_preview_hero_battle_pass"); }, 20));
    game->Play(2);
    game->Tap("modal_preview_hero_battle_pass/closeBtn");
    game->Play(2);
    ASSERT_TRUE(game->IsShown("modal_battle_pass"));
    const std::string firstField = "modal_battle_pass/rewardContent/_content[0]/rewards[0]";
    EXPECT_TRUE(game->IsShown(firstField + "/claimableBtn"));
    const int gems = Gems();
    game->Tap(firstField + "/claimableBtn");
    game->Play(1);
    EXPECT_GT(Gems(), gems);
    EXPECT_TRUE(game->IsShown("modal_show_rewards"));
    game->Back();
    game->Play(1);
    EXPECT_FALSE(game->IsShown(firstField + "/claimableBtn"));
    EXPECT_TRUE(game->IsShown(firstField + "/iconClaimed"));

    // The season ends while the page is open.
    Wait(30);
    game->Play(3);
    EXPECT_FALSE(game->IsShown("modal_battle_pass"));
    EXPECT_EQ(Season().GetLevel(), 1);
    // The player opens the new season's page with the button on the home screen.
    UIService::CloseAllActivities(*ActivityContainer::TryFind(UiConstant::Activities)).Forget();
    Turns::Clear();
    game->Play(1);
    game->Tap("screen_main_menu/battlePassBtn");
    game->Play(1);
    ASSERT_TRUE(game->IsShown("modal_pass"));
    game->Tap("modal_pass/passElements[0]/enterBtn");
    game->Play(1);
    EXPECT_TRUE(game->IsShown("modal_battle_pass"));
}

}  // namespace
