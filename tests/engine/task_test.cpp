#include <gtest/gtest.h>

#include "engine/task.h"
#include "engine/tween.h"
#include "support/game_test.h"

using engine::Delay;
using engine::Life;
using engine::Scaled;
using engine::Task;
using engine::Unscaled;

static Task<> Wait(double seconds, Life& life, std::vector<std::string>& log, std::string name) {
    struct Left {  // logs when the coroutine ends, also if it is cancelled
        std::vector<std::string>& log;
        std::string name;
        ~Left() { log.push_back(name + " left"); }
    } left{log, name};
    co_await Delay(Scaled{seconds}, life);
    log.push_back(name + " done");
}

TEST(Tasks, RunAtOnceAndGoOnWithGameTime) {
    GameTest game;
    std::vector<std::string> log;
    Life life{nullptr};
    Wait(0, life, log, "a").Forget();
    EXPECT_EQ(log, (std::vector<std::string>{"a done", "a left"}));
    log.clear();
    game.Game().SetSpeed(2);
    Wait(1, life, log, "b").Forget();
    game.Play(0.4);
    EXPECT_TRUE(log.empty());
    game.Play(0.2);
    EXPECT_EQ(log.front(), "b done");
    game.Game().SetSpeed(0);
    Wait(0.1, life, log, "c").Forget();
    game.Play(5);
    EXPECT_EQ(log.size(), 2u);
}

TEST(Tasks, EndWithTheirLifeBeforeTheCallReturns) {
    GameTest game;
    std::vector<std::string> log;
    Life life{nullptr};
    Wait(5, life, log, "a").Forget();
    const auto outer = [&]() -> Task<> {
        co_await Wait(5, life, log, "inner");
        log.push_back("never");
    };
    outer().Forget();
    life.End();
    EXPECT_EQ(log, (std::vector<std::string>{"inner left", "a left"}));
    Wait(1, life, log, "late").Forget();
    EXPECT_EQ(log.back(), "late left") << "a life that is over lets nothing wait";
}

TEST(Tasks, AnAnswerReachesAllWhoWaitEvenWhenOneTakesTheOthersAway) {
    GameTest game;
    auto answer = std::make_unique<engine::Completion<int>>();
    Life first{nullptr}, second{nullptr};
    int sum = 0;
    const auto ask = [&](Life& mine, Life* ends) -> Task<> {
        sum += co_await answer->Wait(mine);
        if (ends) ends->End();
        answer.reset();
    };
    ask(first, &second).Forget();
    ask(second, nullptr).Forget();
    answer->Set(5);
    EXPECT_EQ(sum, 5);
}

TEST(Tasks, AnErrorComesOutWhereItIsAwaited) {
    GameTest game;
    Life life{nullptr};
    std::string caught;
    const auto fails = [&]() -> Task<int> {
        co_await Delay(Unscaled{0.1}, life);
        throw std::runtime_error("torn");
    };
    const auto awaits = [&]() -> Task<> {
        try {
            co_await fails();
        } catch (const std::exception& e) { caught = e.what(); }
    };
    awaits().Forget();
    game.Play(0.2);
    EXPECT_EQ(caught, "torn");
}

TEST(Tweens, FollowTheClockOfTheCall) {
    GameTest game;
    engine::Object* card = engine::Object::Make("card", &game.Game().Interface());
    bool done = false;
    MoveTo(*card, {100, 0}, Unscaled{0.5}, {.ease = engine::EaseType::Linear}).Then([&] { done = true; });
    game.Game().SetSpeed(0);
    game.Play(0.25);
    EXPECT_NEAR(card->Position().x, 50, 4);
    game.Play(0.3);
    EXPECT_TRUE(done);
    EXPECT_EQ(card->Position().x, 100);
    ScaleTo(*card, {2, 2}, Scaled{0.1});
    game.Play(1);
    EXPECT_EQ(card->Scale().x, 1) << "game time stands still";
    engine::Tween tween = MoveTo(*card, {0, 0}, Unscaled{1}).Then([&] { done = false; });
    card->Destroy();
    game.Play(2);
    EXPECT_TRUE(done) << "a tween without its object ends in silence";
    EXPECT_FALSE(tween.IsRunning());
}

// A component with a task that ends with the component's own Life `pointing`.
struct PointingPage : engine::Component {
    Life pointing{this};
    std::vector<std::string>* log = nullptr;
    void Point() { Wait(5, pointing.Restart(), *log, "hand").Forget(); }
};

TEST(Tasks, AComponentsOwnLifeEndsWithItsObject) {
    GameTest game;
    std::vector<std::string> log;
    PointingPage* page = engine::Object::Make("page", &game.Game().World())->Add<PointingPage>();
    page->log = &log;
    page->Point();
    page->Owner().Destroy();
    EXPECT_EQ(log, (std::vector<std::string>{"hand left"})) << "not only when the page is freed";
    page->Point();
    EXPECT_EQ(log.size(), 2u) << "and nothing begins any more";
}
