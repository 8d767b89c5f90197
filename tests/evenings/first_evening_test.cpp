// A player's first evening as it may really go: with the story, without a network, interrupted, over midnight.
#include <random>
#include <set>

#include "battle/gameplay_mode_controller.h"
#include "evenings/evening_player.h"
#include "outside/store.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "shop/purchases/iap_service.h"
#include "social/giftcode/gift_code_claim_service.h"
#include "start/start_game.h"
#include "uikit/tutorial_dialog.h"
#include "uikit/turns.h"

namespace {

int Gems() { return PlayerService::Of<MoneyService>().GetMoney(MoneyType::gem).GetValueInInteger(); }

// Buys a hundred gems and plays on for a moment.
void BuyGems(GameTest& game, double seconds = 3) {
    Singleton::Of<IAPService>().PurchasePack("gem_gem_1", "a pack").Forget();
    game.Play(0.5);
    game.Tap("local_card/_yes");
    game.Play(seconds);
}

std::string PlayerId() { return PlayerService::Of<PlayerAuthService>().GetPlayerId(); }

}  // namespace

// The start with the story runs through the same steps as any other, since features hang on each of them.
TEST(FirstEvening, HasEveryStepThatTheSecondHas) {
    EveningPlayer player;
    std::vector<std::set<StartMoment>> evenings;
    for (int evening = 0; evening < 2; ++evening) {
        std::set<StartMoment>& came = evenings.emplace_back();
        player.whenRegistered = [&came] {
            for (int moment = 0; moment <= static_cast<int>(StartMoment::Done); ++moment)
                StartGame::At(static_cast<StartMoment>(moment), [&came, moment]() -> engine::Task<> {
                    came.insert(static_cast<StartMoment>(moment));
                    return {};
                });
        };
        player.StartGame();
        if (evening == 0) player.TapThroughStory();
        player.game->Play(3);
        player.game->Close();
    }
    EXPECT_EQ(evenings[0], evenings[1]);
    EXPECT_EQ(evenings[0].size(), static_cast<size_t>(StartMoment::Done) + 1);
}

TEST(FirstEvening, HeCanBuyWhatHeSees) {
    EveningPlayer player;
    player.StartGame();
    player.TapThroughStory();
    const int gems = Gems();
    BuyGems(*player.game);
    EXPECT_GE(Gems(), gems + 100);
}

// The player only does what the game's hand and the main quests ask for: he opens nothing else and upgrades nothing else.
TEST(FirstEvening, WhoeverOnlyObeysGetsOn) {
    EveningPlayer player;
    player.StartGame();
    player.TapThroughStory();
    player.FollowHints(100 * 60);
    EXPECT_GT(PlayerService::Of<QuestService>().GetCurrentMainQuestId(), 70) << "others are there within the hour";
}

// The steps of Turns::AddDailyStep wait until the player has opened and closed a page. They run again after midnight.
TEST(FirstEvening, TheDayBeginsWhenHeComesHome) {
    EveningPlayer player;
    int days = 0;
    player.whenRegistered = [&days] {
        Turns::AddDailyStep(ViewQueueTurn::Question, [&days]() -> engine::Task<> {
            ++days;
            return {};
        });
    };
    player.StartGame();
    player.TapThroughStory();
    player.game->Play(5);
    EXPECT_EQ(days, 0);
    for (int taps = 0; taps < 2; ++taps) {  // opens the page and closes it
        while (TutorialHelper::IsDialogShown()) player.game->DoNextStep();
        player.game->Tap("menu_hero");
        player.game->Play(2);
    }
    EXPECT_EQ(days, 1);
    player.game->Device().clock = TimeService::NextDayMidNight() - engine::Duration::FromSeconds(1);
    player.FollowHints(5);
    EXPECT_EQ(days, 2);
}

// A player who starts without a network gets his id as soon as there is one.
TEST(FirstEvening, WithoutANetworkHeIsKnownAsSoonAsSomebodyAnswers) {
    EveningPlayer player;
    player.hasNetwork = false;
    player.StartGame();
    player.TapThroughStory();
    player.FollowHints(20);
    EXPECT_EQ(PlayerId(), "");
    const Belongings before = EveningPlayer::ReadBelongings();
    player.hasNetwork = player.game->Device().network = true;
    Singleton::Of<GiftCodeClaimService>().ClaimGiftCode("footlight").Forget();  // before the game has noticed the network
    const int gems = Gems();
    player.game->Play(1);
    EXPECT_EQ(Gems(), gems + 100) << "the server knows whom it pays";
    player.game->Play(6);
    const std::string id = PlayerId();
    EXPECT_NE(id, "");
    EXPECT_FALSE(Singleton::Of<ServerAdminLoadService>().EventTimes().empty()) << "events come with the network";
    BuyGems(*player.game);
    EXPECT_EQ(Gems(), gems + 200);
    player.game->Kill();
    player.StartGame();
    EXPECT_EQ(PlayerId(), id);
    EXPECT_EQ(Gems(), gems + 200);
    EXPECT_EQ(DescribeLosses(EveningPlayer::ReadBelongings(), before), "");
}

// A whole evening with interruptions. Only the first of these tests is short; the others play longer, with other random numbers.
namespace {

struct WholeEvening {
    EveningPlayer player;
    std::mt19937 random;
    explicit WholeEvening(uint64_t seed) : random(static_cast<unsigned>(seed)) {
        player.seed = seed;
        player.hasNetwork = seed % 2 == 0;
    }
    static constexpr int kInterruptionKinds = 8;
    int Below(int end) { return static_cast<int>(random() % static_cast<unsigned>(end)); }

    void Begin() {
        player.StartGame();
        player.game->Play(2 + Below(20));
        Below(2) ? player.game->Kill() : player.game->Close();
        player.StartGame(5);
        ASSERT_TRUE(player.game->IsShown("activity_story")) << "he has not heard its end";
        player.TapThroughStory();
    }
    // Brings about one of the interruptions, by its number.
    void CauseInterruptionOfKind(int what) {
        GameTest& game = *player.game;
        // Waits for the end of a fight for a prize. The fight takes its key only then, which would look like a loss by the interruption.
        game.PlayUntil([] { return !Singleton::Of<GameplayModeController>().IsFightingForPrize(); }, 120);
        const Belongings before = EveningPlayer::ReadBelongings();
        switch (what % kInterruptionKinds) {
            case 0: EXPECT_EQ(player.RestartAndCompare(false), "") << "he has closed it"; break;
            case 1: EXPECT_EQ(player.RestartAndCompare(true), "") << "it was killed"; break;
            case 2:  // a call: the game is in the background for up to two hours
                game.Game().Pause(true);
                game.Device().clock = game.Device().clock + engine::Duration::FromSeconds(60 + Below(7200));
                game.Game().Pause(false);
                game.Play(2);
                EXPECT_EQ(DescribeLosses(EveningPlayer::ReadBelongings(), before, "task of the day"), "") << "it was in the background";
                break;
            case 3: {  // the game is killed right after a purchase was paid
                player.hasNetwork = game.Device().network = true;
                ASSERT_TRUE(game.PlayUntil([] { return !PlayerId().empty(); }, 10));
                while (TutorialHelper::IsDialogShown() || Turns::IsAnyPageOpen()) game.DoNextStep();
                const int gems = Gems();
                BuyGems(game, Below(12) / 60.0);
                game.Kill();
                player.StartGame(5);
                game.Play(3);
                EXPECT_GE(Gems(), gems + 100);
                break;
            }
            case 4: {  // the game is killed right after the player has taken a reward
                auto& quests = PlayerService::Of<QuestService>();
                for (int i = 0; i < 300 && !quests.IsCurrentMainQuestClaimable(); ++i) game.Play(0.5);
                if (!quests.IsCurrentMainQuestClaimable()) break;
                game.Play(61);  // saves everything that came before the reward: once a minute while nobody touches the screen
                const int quest = quests.GetCurrentMainQuestId(), gems = Gems();
                quests.ClaimMainQuest();
                game.Play(Below(12) / 60.0);
                game.Kill();
                player.StartGame(5);
                const bool isNext = PlayerService::Of<QuestService>().GetCurrentMainQuestId() > quest;
                EXPECT_TRUE(isNext ? Gems() > gems : PlayerService::Of<QuestService>().IsCurrentMainQuestClaimable());
                break;
            }
            case 5:  // midnight passes while the game runs
                game.Device().clock = TimeService::NextDayMidNight() - engine::Duration::FromSeconds(3);
                game.Play(10);
                EXPECT_EQ(DescribeLosses(EveningPlayer::ReadBelongings(), before, "task of the day"), "") << "a new day";
                break;
            case 6: {  // the window is closed, whatever the player is doing
                const bool isTaught = PlayerService::Of<TutorialService>().IsInAnyTutorial();
                game.Close();
                player.StartGame();
                EXPECT_EQ(DescribeLosses(EveningPlayer::ReadBelongings(), before, "task of the day"), "") << "closed at once";
                EXPECT_EQ(PlayerService::Of<TutorialService>().IsInAnyTutorial(), isTaught) << "his lesson goes on";
                break;
            }
            default: EXPECT_EQ(player.RestartAndCompare(false, 9 * 3600), "") << "the next morning";
        }
    }
};

}  // namespace

TEST(FirstEvening, TakesNothingFromWhoeverIsInterrupted) {
    WholeEvening evening(1);
    ASSERT_NO_FATAL_FAILURE(evening.Begin());
    for (int what = 0; what < WholeEvening::kInterruptionKinds && !HasFatalFailure(); ++what) {
        SCOPED_TRACE(what);
        evening.player.FollowHints(25);
        evening.CauseInterruptionOfKind(what);
    }
}

TEST(SlowFirstEvenings, TakeNothingFromWhoeverIsInterrupted) {
    if (!std::getenv("SLOW")) GTEST_SKIP();
    for (uint64_t seed = 2; seed < 22; ++seed) {
        WholeEvening evening(seed);
        ASSERT_NO_FATAL_FAILURE(evening.Begin());
        for (int times = 0; times < 25 && !HasFatalFailure(); ++times) {
            const int what = evening.Below(WholeEvening::kInterruptionKinds);
            SCOPED_TRACE(fmt::format("evening {}, number {}: {}", seed, times, what));
            evening.player.FollowHints(20 + evening.Below(100));
            evening.CauseInterruptionOfKind(what);
        }
    }
}
