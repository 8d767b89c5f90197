#include <gtest/gtest.h>

#include "engine/log.h"
#include "foundation/messages.h"
#include "foundation/questions.h"
#include "foundation/ui/view.h"
#include "support/game_test.h"

TEST(Messages, RunFromTheHighestOrderAndTheLastTakesAFreedPlace) {
    GameTest game;
    std::string heard;
    const auto listen = [&](const char* name, int order) {
        return Sub(
            &game, MessageId::money_use, [&heard, name](const Message&) { heard += name; }, order);
    };
    ISubscription a = listen("A", 0);
    listen("B", 0);
    listen("C", 0);
    listen("x", 20);
    listen("y", 99);
    Pub(&game, MessageId::money_use);
    EXPECT_EQ(heard, "yxABC");
    heard.clear();
    a.Unsubscribe();
    a.Unsubscribe();
    Pub(&game, MessageId::money_use);
    EXPECT_EQ(heard, "yxCB");
    heard.clear();
    Pub(&game, TutorialMessageId::tutorial_expedition_opened);
    EXPECT_EQ(heard, "") << "the number of another channel type";
}

TEST(Messages, AnErrorEndsOnePublicationAndIsLogged) {
    GameTest game;
    std::vector<std::string> log;
    const auto before = engine::SetLogSink([&](engine::LogLevel, std::string_view line) { log.emplace_back(line); });
    bool fails = true;
    int heard = 0;
    Sub(
        &game, MessageId::hero_die,
        [&](const Message&) {
            if (fails) throw std::runtime_error("tripped");
        },
        99);
    Sub(&game, MessageId::hero_die, [&](const Message&) { ++heard; });
    Pub(&game, MessageId::hero_die);
    EXPECT_EQ(heard, 0);
    EXPECT_EQ(log, (std::vector<std::string>{"tripped"}));
    fails = false;
    Pub(&game, MessageId::hero_die);
    EXPECT_EQ(heard, 1);
    engine::SetLogSink(before);
}

TEST(Messages, TheWrongThingOrNoAnswerIsAnErrorInTheLog) {
    GameTest game;
    std::string log;
    const auto before = engine::SetLogSink([&](engine::LogLevel, std::string_view line) { log += std::string(line) + "\n"; });
    Sub(&game, MessageId::hero_die, [](const Message& m) { EXPECT_EQ(m.As<std::string>(), ""); });
    Pub(&game, MessageId::hero_die, 7);
    EXPECT_EQ(Args({7}).Get<bool>(0), nullptr);
    Asked().landLevel = std::function<std::optional<int>(int)>();
    EXPECT_EQ(Asked().landLevel(1), std::nullopt);  // no feature has set an answer yet
    EXPECT_EQ(std::ranges::count(log, '\n'), 2) << log;
    Asked().hasService = [](std::string_view) { return true; };
    Asked().landLevel(1);
    EXPECT_NE(log.find("player_world_land has no answer"), log.npos) << log;
    engine::SetLogSink(before);
}

namespace {
class Listener : public engine::Component {};
}  // namespace

TEST(Messages, EndWithTheirComponentAndBearChangesWhileTheyRun) {
    GameTest game;
    int heard = 0;
    Listener* listener = engine::Object::Make("l", &game.Game().World())->Add<Listener>();
    Sub(listener, MessageId::hero_die, [&](const Message& m) { heard += m.As<int>(); });
    ISubscription last;
    Sub(
        &game, MessageId::hero_die,
        [&](const Message&) {
            listener->Owner().Destroy();
            last.Unsubscribe();
            // A listener that is added now hears only the next message.
            Sub(
                &game, MessageId::hero_die, [&](const Message&) { heard += 1000; }, 5);
        },
        5);
    last = Sub(&game, MessageId::hero_die, [&](const Message&) { heard += 100; });
    Pub(&game, MessageId::hero_die, 7);
    EXPECT_EQ(heard, 0);
}
