#include "uikit/turns.h"

#include "economy/resource_item.h"
#include "foundation/localize_service.h"
#include "start/splash_art.h"
#include "support/expect_error.h"
#include "support/game_test.h"
#include "uikit/feature_type.h"
#include "uikit/rewards.h"

extern const ModalType modal_on_unlock_feature, modal_show_rewards;

namespace {

// Tests the queue in which views that open by themselves wait for their turn.
struct TurnsTest : testing::Test {
    GameTest game;
    std::string came;  // the letters of the steps that have begun, in this order
    void SetUp() override {
        ScreenNavigatorLauncher::Launch();
        LocalizeService::Initialize().Forget();
        UIService::SetIsInMainMenu(true);
    }
    // A step that adds its letter to `came` and lasts a second.
    Turns::Step MakeStep(char letter) {
        return [this, letter]() -> Task<> {
            came += letter;
            co_await engine::Delay(engine::Unscaled{1}, game.Game().Forever());
        };
    }
    const std::vector<ResourceItem> gems{{MoneyType::gem, BigNumber(UnitType::normal, 5)}};
    static void Close() { UIService::CloseModal(ModalContainer::Find("Modals")->Current().View->Owner()); }
    static int Open() { return UIService::GetModalCountActive(UiConstant::Modals); }
};

TEST_F(TurnsTest, EachComesWhenTheOneBeforeHasBeenClosed) {
    Turns::Wait(ViewQueueTurn::Feature, modal_on_unlock_feature, {FeatureType::pet});
    for (int i = 0; i < 2; ++i) UIService::ShowRewards(gems, false);
    for (const char* next : {"modal_show_rewards", "modal_show_rewards", "modal_on_unlock_feature"}) {
        game.Play(3);
        ASSERT_EQ(Open(), 1);
        EXPECT_TRUE(game.IsShown(next));
        Close();
    }
    game.Play(2);
    EXPECT_EQ(Open(), 0);
}

TEST_F(TurnsTest, WhatHasOpenedComesWhenThePageWasRead) {
    UIService::OpenModal(modal_show_rewards, {gems});
    game.Play(1);
    Turns::Wait(ViewQueueTurn::Feature, MakeStep('f'));
    game.Play(3);
    EXPECT_EQ(came, "");
    EXPECT_FALSE(Turns::IsBusy()) << "a lesson about this page goes on";
    Turns::Wait(ViewQueueTurn::Reward, MakeStep('r'));
    game.Play(3);
    Close();
    game.Play(2);
    EXPECT_EQ(came, "rf");
}

TEST_F(TurnsTest, NobodyComesBeforeTheCurtainHasOpened) {
    StageCurtain::Find()->Open(game.Game().Forever()).Forget();
    Turns::Wait(ViewQueueTurn::Reward, MakeStep('r'));
    game.Play(0.2);
    EXPECT_EQ(came, "");
    game.Play(0.5);
    EXPECT_EQ(came, "r");
}

TEST(TurnsAtTheStart, NobodyComesBeforeTheCurtainHasOpened) {
    GameTest game;
    const auto isCurtainSeen = [&game] { return game.Game().Interface().GetBelow<SplashArt>() != nullptr; };
    bool hasCome = false;
    Sub(&game, MessageId::can_play_game, [&](const Message&) {
        Turns::Wait(ViewQueueTurn::Question, [&]() -> Task<> {
            EXPECT_FALSE(isCurtainSeen());
            hasCome = true;
            return {};
        });
    });
    game.Start();
    EXPECT_TRUE(isCurtainSeen());
    game.Play(2);
    EXPECT_TRUE(hasCome);
}

TEST_F(TurnsTest, TheCardOfAHeroWaitsForHisEntrance) {
    UIService::OpenActivityAsync(ActivityType::activity_toast_short_reward, false, UiConstant::ActivitiesNotification).Forget();
    game.Play(1);
    const auto isCardShown = [this] { return game.Game().Interface().GetBelow<ShortItemReward>(false) != nullptr; };
    Turns::Wait(ViewQueueTurn::Reward, MakeStep('h'));
    UIService::ShowRewards({{ResourceType::hero, 104, BigNumber(UnitType::normal, 1)}});
    game.Play(0.5);
    EXPECT_EQ(came, "h");
    EXPECT_FALSE(isCardShown());
    EXPECT_TRUE(game.PlayUntil(isCardShown, 3));
}

TEST_F(TurnsTest, NothingLiesOverAVictory) {
    bool isVictory = true;
    Turns::HoldWhile([&] { return isVictory; });
    Turns::Wait(ViewQueueTurn::Feature, MakeStep('f'));
    game.Play(3);
    EXPECT_EQ(came, "");
    isVictory = false;
    game.Play(0.1);
    EXPECT_EQ(came, "f");
}

TEST_F(TurnsTest, ADayFirstAsksThenGivesThenSells) {
    bool isFirstDay = true;
    Turns::AddDailyStep(ViewQueueTurn::Offer, MakeStep('o'));
    Turns::AddDailyStep(ViewQueueTurn::Reward, MakeStep('r'));
    Turns::AddDailyStep(ViewQueueTurn::Question, [&]() -> Task<> {
        if (isFirstDay) co_await MakeStep('q')();
    });
    game.Play(2);
    EXPECT_EQ(came, "") << "the game has not begun";
    Turns::BeginDay();
    game.Play(0.5);
    EXPECT_EQ(came, "q");
    Pub(this, MessageId::new_day);  // the offer and the reward of the first day still wait, so they come only once
    isFirstDay = false;             // from now on the question's step ends at once, without asking anything
    game.Play(10);
    EXPECT_EQ(came, "qro");
}

TEST_F(TurnsTest, NobodyIsOfferedAnythingWhileHisFingersAreBusy) {
    Turns::Wait(ViewQueueTurn::Offer, MakeStep('o'));
    for (int i = 0; i < 10; ++i) {
        game.Touch(engine::InputEvent::Kind::Down, {540, 960});
        game.Play(i % 2 == 0 ? 0.1 : 5);  // a short tap, or a button that is held for 5 seconds
        game.Touch(engine::InputEvent::Kind::Up, {540, 960});
        game.Play(1);
    }
    EXPECT_EQ(came, "");
    game.Play(5);
    EXPECT_EQ(came, "o");
}

TEST_F(TurnsTest, ALessonTeachesHowToTakeARewardAndNobodySellsMeanwhile) {
    engine::Completion<bool> learned;
    Turns::Wait(ViewQueueTurn::Lesson, [&]() -> Task<> {
        came += 'l';
        co_await learned.Wait(game.Game().Forever());
    });
    game.Play(0.1);
    Turns::Wait(ViewQueueTurn::Offer, MakeStep('o'));
    Turns::Wait(ViewQueueTurn::Reward, MakeStep('r'));
    game.Play(3);
    EXPECT_EQ(came, "lr");
    UIService::OpenModal(modal_show_rewards, {gems});
    learned.Set(true);
    game.Play(3);
    EXPECT_EQ(came, "lr") << "he reads a page";
    Close();
    game.Play(2);
    EXPECT_EQ(came, "lr") << "he sees what he has won";
    game.Play(3);
    EXPECT_EQ(came, "lro");
}

TEST_F(TurnsTest, OneThatFailsOrHasNothingToSayHoldsUpNobody) {
    const ExpectError expected("its table is missing");
    Turns::Wait(ViewQueueTurn::Reward, []() -> Task<> { throw std::runtime_error("its table is missing"); });
    Turns::Wait(ViewQueueTurn::Reward, []() -> Task<> { return {}; });
    Turns::Wait(ViewQueueTurn::Reward, MakeStep('r'));
    game.Play(0.5);
    EXPECT_EQ(came, "r");
}

}  // namespace
