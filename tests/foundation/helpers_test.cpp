#include <gtest/gtest.h>

#include "foundation/class_helper.h"
#include "foundation/ui/helpers.h"
#include "support/game_test.h"

namespace {
// A base class and two derived ones, which ClassHelper has to find in this order.
struct Spark {
    virtual ~Spark() = default;
    virtual int Number() const = 0;
};
// The test registers SparkOne and SparkTwo, and tells them apart by Number().
struct SparkOne : Spark {
    int Number() const override { return 1; }
};
struct SparkTwo : Spark {
    int Number() const override { return 2; }
};
struct Lamp : engine::Component {};
}  // namespace

TEST(ClassHelper, MakesOneOfEachClassInTheOrderOfTheFamily) {
    GameTest game;
    EXPECT_TRUE(ClassHelper::GetClassesOfType<Spark>().empty());
    ClassHelper::Register<Spark, SparkOne, SparkTwo>();
    const auto sparks = ClassHelper::GetClassesOfType<Spark>();
    ASSERT_EQ(sparks.size(), 2u);
    EXPECT_EQ(sparks[0]->Number(), 1);
    EXPECT_EQ(sparks[1]->Number(), 2);
    EXPECT_NE(ClassHelper::GetClassesOfType<Spark>()[0], sparks[0]);
}

TEST(DelayedCalls, ComeUnlessTheirComponentWasHiddenMeanwhile) {
    GameTest game;
    Object& o = *Object::Make("lamp", &game.Game().Interface());
    auto& lamp = *o.Add<Lamp>();
    int calls = 0;
    const auto count = [&] { ++calls; };
    Extension::StartDelayMethodByFrame(lamp, 0, count);
    EXPECT_EQ(calls, 1) << "no frame to wait for";
    Extension::StartDelayMethod(lamp, 0.2f, count);
    Extension::StartDelayMethodByFrame(lamp, 30, count);
    o.SetActive(false);
    Extension::StartDelayMethod(lamp, 0.2f, count);
    o.SetActive(true);
    Extension::StartDelayMethod(lamp, 0.2f, count).Stop();
    game.Play(1);
    EXPECT_EQ(calls, 1);
    Extension::StartDelayMethod(lamp, 0.2f, count);
    game.Play(0.3);
    EXPECT_EQ(calls, 2);
}
