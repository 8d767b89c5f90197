// A child has got hold of the phone: it taps, drags and goes back wherever it likes. Nothing may jam or stay behind.
#include "foundation/questions.h"
#include "foundation/ui/ui_service.h"
#include "support/game_test.h"

using engine::Vec2;
using Kind = engine::InputEvent::Kind;

namespace {

class Child : public testing::TestWithParam<int> {};

TEST_P(Child, CannotJamTheGame) {
    GameTest game({.seed = static_cast<uint64_t>(GetParam())});
    game.Start();
    if (GetParam() % 2) Asked().maxCampaignStage = [] { return 100'000; };  // everything is open to it
    engine::Random hand(static_cast<uint64_t>(GetParam()));
    const auto anywhere = [&] { return Vec2{hand.Range(0.f, 1080.f), hand.Range(0.f, 1920.f)}; };
    for (int i = 0; i < 3000; ++i) {
        const int finger = hand.Range(0, 2);
        const Vec2 from = anywhere();
        if (hand.Chance(0.03f)) game.Back();
        game.Touch(Kind::Down, from, finger);
        if (hand.Chance(0.2f)) game.Touch(Kind::Move, anywhere(), finger);
        game.Step(hand.Range(0.f, 0.12f));
        if (!hand.Chance(0.1f)) game.Touch(Kind::Up, hand.Chance(0.8f) ? from : anywhere(), finger);
    }
    for (int finger : {0, 1}) game.Touch(Kind::Up, {}, finger);
    const auto wait = [&](double seconds) {  // also when it has asked to quit
        for (; seconds > 0; seconds -= 0.05) game.Step(0.05);
    };
    wait(2);
    for (const char* layer : {UiConstant::Modals, UiConstant::ModalPreview}) {
        auto& modals = *ModalContainer::Find(layer);
        while (modals.Count() > 0) {
            const int before = modals.Count();
            modals.Pop(true);
            wait(1);
            ASSERT_LT(modals.Count(), before) << layer << " is stuck";
        }
        EXPECT_TRUE(modals.Owner().Children().empty()) << layer;
        EXPECT_TRUE(modals.Owner().interactable) << layer;
    }
}

INSTANTIATE_TEST_SUITE_P(Moods, Child, testing::Range(1, 7));

}  // namespace
