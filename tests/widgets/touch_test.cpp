#include "fingers.h"

using namespace engine;

namespace {

using Touch = WidgetTest;

TEST_F(Touch, AButtonSquashesOvershootsAndClicksEvenWhileTheGameStandsStill) {
    Button& button = Put<Button>({500, 500}, {200, 100});
    int clicks = 0;
    button.onClick = [&] { ++clicks; };
    game.SetSpeed(0);
    Down({500, 500});
    Play(0.1);
    EXPECT_FLOAT_EQ(button.Owner().Scale().x, 0.9f);
    Up({500, 500});
    EXPECT_EQ(clicks, 1);
    game.Step(0.07);
    EXPECT_GT(button.Owner().Scale().x, 1.05f);
    Play(0.1);
    EXPECT_FLOAT_EQ(button.Owner().Scale().x, 1);
}

TEST_F(Touch, AButtonAnswersUpToItsRimThoughItGivesWay) {
    int clicks = 0;
    Put<Button>({500, 500}, {600, 100}).onClick = [&] { ++clicks; };
    Down({795, 500});
    Play(0.1);
    Up({795, 500});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Touch, AFingerOpensNothingBelowThePageThatAnotherHasOpened) {
    int opened = 0;
    Put<Button>({300, 500}, {100, 100}).onClick = [&] { ++opened; };
    Put<Button>({700, 500}, {100, 100}).onClick = [&] { Put<Touchable>({500, 500}, {1000, 1000}); };
    const auto send = [&](InputEvent::Kind kind, Vec2 at, int finger) {
        InputEvent e;
        e.kind = kind, e.position = at, e.pointerId = finger;
        game.GetInput().Handle(e);
    };
    send(InputEvent::Kind::Down, {300, 500}, 0);
    send(InputEvent::Kind::Down, {700, 500}, 1);
    send(InputEvent::Kind::Up, {700, 500}, 1);
    send(InputEvent::Kind::Up, {300, 500}, 0);
    EXPECT_EQ(opened, 0);
}

TEST_F(Touch, WhatMayNotBePressedDoesNothingAndLetsNothingThrough) {
    int below = 0, above = 0;
    Put<Button>({500, 500}, {300, 300}).onClick = [&] { ++below; };
    Button& top = Put<Button>({500, 500}, {100, 100});
    top.onClick = [&] { ++above; };
    top.SetInteractable(false);
    Tap({500, 500});
    Play(0.05);
    EXPECT_FLOAT_EQ(top.Owner().Scale().x, 1);
    top.SetInteractable(true);
    top.Owner().interactable = false;
    Tap({500, 500});
    EXPECT_EQ(above + below, 0);
    top.Owner().interactable = true;
    top.Owner().blocksInput = false;
    Tap({500, 500});
    EXPECT_EQ(below, 1);
    top.Owner().blocksInput = true;
    top.Owner().SetActive(false);
    Tap({500, 500});
    EXPECT_EQ(below, 2);
    EXPECT_EQ(above, 0);
}

TEST_F(Touch, TheOneInFrontAnswersWhateverItsPlaceInTheTree) {
    std::string heard;
    Button& first = Put<Button>({500, 500}, {100, 100});
    first.onClick = [&] { heard += "first "; };
    Put<Button>({500, 500}, {100, 100}).onClick = [&] { heard += "second "; };
    Tap({500, 500});
    first.Owner().order = 1;
    Tap({500, 500});
    EXPECT_EQ(heard, "second first ");
}

TEST_F(Touch, TheSecondHalfOfADoubleTapIsNotForWhatHasComeMeanwhile) {
    Touchable& shop = Put<Touchable>({500, 500}, {1000, 1000});
    int bought = 0, closed = 0;
    Put<Button>({500, 500}, {200, 100}, &shop.Owner()).onClick = [&] { ++bought; };
    Touchable& card = Put<Touchable>({500, 500}, {600, 600});
    Put<Button>({300, 300}, {200, 100}, &card.Owner()).onClick = [&] {
        ++closed;
        card.Owner().SetActive(false);
    };
    const auto tapTwice = [&](double apart) {
        Down({500, 500});
        Up({500, 500});
        Play(apart);
        Down({505, 495});
        Up({505, 495});
    };
    tapTwice(0.15);
    EXPECT_EQ(closed, 1);
    EXPECT_EQ(bought, 0) << "the card has gone, and its shop lies there";
    Play(0.2);
    tapTwice(0.1);
    EXPECT_EQ(bought, 2) << "who buys twice from one page gets two";
    card.Owner().SetActive(true);
    Play(0.4);
    tapTwice(0.4);
    EXPECT_EQ(bought, 3) << "and a second tap that took its time counts";
}

TEST_F(Touch, SlidingOffAndBackCountsAsAPressSlidingOffAloneDoesNot) {
    Button& button = Put<Button>({500, 500}, {100, 100});
    int clicks = 0;
    button.onClick = [&] { ++clicks; };
    Down({500, 500});
    Move({700, 500});
    Play(0.2);
    EXPECT_FLOAT_EQ(button.Owner().Scale().x, 1);
    Up({700, 500});
    EXPECT_EQ(clicks, 0);
    Down({500, 500});
    Move({700, 500});
    Move({510, 500});
    Up({510, 500});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Touch, AClickMayDestroyItsOwnButton) {
    Button& button = Put<Button>({500, 500}, {100, 100});
    int clicks = 0;
    button.onClick = [&, o = &button.Owner()] {
        o->Destroy();
        ++clicks;
    };
    Tap({500, 500});
    Play(0.1);
    Tap({500, 500});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Touch, ALockLetsGoOfFingersThatAreAlreadyDown) {
    Button& button = Put<Button>({500, 500}, {100, 100});
    int clicks = 0;
    button.onClick = [&] { ++clicks; };
    Down({500, 500});
    game.GetInput().Lock();
    Up({500, 500});
    Tap({500, 500});
    EXPECT_EQ(clicks, 0);
    game.GetInput().Unlock();
    Tap({500, 500});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Touch, AHandlerMayLockTheInputThatIsJustTellingIt) {
    struct InputLocker : Touchable {
        void OnDown(const PointerEvent&) override { GetGame().GetInput().Lock(); }
        void OnCancelled() override { ++cancelled; }
        int cancelled = 0;
    };
    InputLocker& closer = Put<InputLocker>({500, 500}, {100, 100});
    Down({500, 500});
    Move({540, 500});
    Up({540, 500});
    EXPECT_EQ(closer.cancelled, 1);
}

struct ScrollTest : WidgetTest {
    ScrollView& view = Put<ScrollView>({500, 500}, {400, 400});
    Object* content = Object::Make("content", &view.Owner());
    ScrollTest() {
        content->SetSizeDelta({400, 1000});
        view._content = content;
        Play(0.05);
    }
};

TEST_F(ScrollTest, StartsAtTheTopAndFollowsTheFingerAwayFromAButton) {
    EXPECT_FLOAT_EQ(view.Normalized().y, 1);
    Button& button = Put<Button>({200, 950}, {380, 90}, content);
    int clicks = 0;
    button.onClick = [&] { ++clicks; };
    Tap({500, 650});
    EXPECT_EQ(clicks, 1);
    Down({500, 650});
    for (int i = 1; i <= 10; ++i) {
        Move({500, 650.f + 10 * static_cast<float>(i)});
        Play(0.02);
    }
    EXPECT_LT(view.Normalized().y, 0.9f);
    Up({500, 750});
    EXPECT_EQ(clicks, 1) << "the list took the finger over";
    const float then = view.Normalized().y;
    Play(0.3);
    EXPECT_LT(view.Normalized().y, then) << "a flick goes on";
    Play(5);
    EXPECT_GE(view.Normalized().y, -0.01f);
}

TEST_F(ScrollTest, ComesBackFromBeyondItsEdge) {
    Down({500, 600});
    Move({500, 500});
    Move({500, 400});
    EXPECT_GT(view.Normalized().y, 1.05f);
    Up({500, 400});
    Play(2);
    EXPECT_NEAR(view.Normalized().y, 1, 0.01f);
}

TEST_F(ScrollTest, WhatIsCutOffCannotBeTouched) {
    int clicks = 0;
    Put<Button>({200, 100}, {380, 90}, content).onClick = [&] { ++clicks; };
    Tap({500, 700 - 900});
    Tap({500, 250});
    EXPECT_EQ(clicks, 0);
    view.SetNormalized({0, 0});
    Tap({500, 400});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Touch, AHorizontalListInAVerticalOneTakesOnlyItsOwnDrags) {
    ScrollView& outer = Put<ScrollView>({500, 500}, {400, 400});
    Object* tall = Object::Make("tall", &outer.Owner());
    tall->SetSizeDelta({400, 1000});
    outer._content = tall;
    ScrollView& inner = Put<ScrollView>({200, 900}, {400, 200}, tall);
    Object* wide = Object::Make("wide", &inner.Owner());
    wide->SetSizeDelta({1000, 200});
    inner._content = wide;
    inner.horizontal = true;
    inner.vertical = false;
    Play(0.05);
    Down({500, 600});
    Move({400, 605});
    Up({400, 605});
    EXPECT_GT(inner.Normalized().x, 0.05f);
    EXPECT_FLOAT_EQ(outer.Normalized().y, 1);
    Down({500, 550});
    Move({505, 650});
    Up({505, 650});
    EXPECT_LT(outer.Normalized().y, 0.95f);
}

TEST_F(Touch, AFieldTakesWholeLettersUpToItsLimit) {
    auto& field =
        Make<TextInput>("<TextInput maxLength='5' anchors='0 0 0 0' pos='500 500' size='400 80'><Text name='_text'/></TextInput>");
    std::string ended;
    field.onEndTyping = [&](const std::string& text) { ended = text; };
    using Kind = InputEvent::Kind;
    Send(Kind::Text, {}, "nobody listens");
    Tap({500, 500});
    Send(Kind::Text, {}, "Zoë\n");
    Send(Kind::Erase);
    Send(Kind::Text, {}, "ë!");
    Send(Kind::Home);
    Send(Kind::EraseForward);
    Send(Kind::Text, {}, "ßx1234");
    EXPECT_EQ(field.Get(), "ßxoë!");
    Tap({100, 100});
    EXPECT_EQ(ended, "ßxoë!");
    EXPECT_EQ(field._text->Get(), "ßxoë!");
    Tap({500, 500});
    Send(Kind::SelectAll);
    Send(Kind::Text, {}, "Al");  // takes the place of all that was marked
    Send(Kind::Text, {}, "f");
    Send(Kind::SelectAll);
    Send(Kind::Left);
    Send(Kind::Text, {}, "e");
    EXPECT_EQ(field.Get(), "Alef");
    Send(Kind::SelectAll);
    Send(Kind::Erase);
    EXPECT_EQ(field.Get(), "");
    Tap({100, 100});
}

TEST_F(Touch, TogglesOfOneGroupExcludeEachOther) {
    Object* group = Object::Make("group", &game.Interface());
    group->Add<ToggleGroup>();
    group->SetAnchors({0, 0}, {0, 0});
    Toggle& a = Put<Toggle>({100, 100}, {50, 50}, group);
    Toggle& b = Put<Toggle>({200, 100}, {50, 50}, group);
    Tap({100, 100});
    EXPECT_TRUE(a.IsOn());
    Tap({200, 100});
    EXPECT_FALSE(a.IsOn());
    Tap({200, 100});
    EXPECT_TRUE(b.IsOn()) << "one of them is always on";
    EXPECT_EQ(group->Get<ToggleGroup>()->ChosenToggle(), &b);
}

TEST_F(Touch, ASliderFollowsTheFingerBetweenItsLimits) {
    Slider& slider = Put<Slider>({500, 500}, {200, 40});
    slider.low = 0, slider.high = 10;
    Down({450, 500});
    EXPECT_FLOAT_EQ(slider.value, 2.5f);
    Move({550, 500});
    EXPECT_FLOAT_EQ(slider.value, 7.5f);
    Move({900, 500});
    Up({900, 500});
    EXPECT_FLOAT_EQ(slider.value, 10);
}

}  // namespace
