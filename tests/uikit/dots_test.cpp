#include "foundation/questions.h"
#include "support/game_test.h"
#include "uikit/notification_observer.h"

using enum NotificationType;

namespace {
struct Dots : testing::Test {
    GameTest game;
    NotificationService& dots = Singleton::Of<NotificationService>();
    void SetDot(NotificationType place, ShowNotificationType state) {
        dots.SetTest(place, [state] { return state; });
    }
};
}  // namespace

TEST_F(Dots, WhatWaitsBelowLightsThePlacesAbove) {
    constexpr auto nothing = ShowNotificationType::none, dot = ShowNotificationType::dot, ad = ShowNotificationType::ad;
    for (const auto& place : NotificationService::Places()) SetDot(place.type, nothing);
    SetDot(shop_limited, ad);
    EXPECT_EQ(dots.CheckCanShowNotification(shop), ad);
    Asked().hasRemovedAds = [] { return true; };
    EXPECT_EQ(dots.CheckCanShowNotification(shop), dot) << "nobody needs an ad any more";
    Asked().hasRemovedAds = [] { return false; };
    SetDot(shop_summon, dot);
    EXPECT_EQ(dots.CheckCanShowNotification(shop), dot);
    EXPECT_EQ(dots.CheckCanShowNotification(hero), nothing);
    SetDot(first_ad_bonus, dot);
    EXPECT_EQ(dots.CheckCanShowNotification(hero), nothing) << "it only lights itself";
    SetDot(weapon, dot);
    EXPECT_EQ(dots.CheckCanShowNotification(hero), dot);
    EXPECT_EQ(dots.CheckCanShowNotification(tavern), nothing);
}

TEST_F(Dots, APushIsWorkedOutOnceAtTheEndOfTheFrame) {
    int asked = 0, told = 0;
    dots.SetTest(roulette, [&] { return ++asked, ShowNotificationType::dot; });
    const auto heard = Sub(this, roulette, [&](const Message&) { ++told; });
    for (int i = 0; i < 50; ++i) dots.PushNotification(roulette);
    EXPECT_EQ(asked, 0);
    game.Step(1 / 60.0);
    EXPECT_EQ(asked, 1);
    EXPECT_EQ(told, 1);
    dots.PushNotification(roulette);
    dots.UpdateDots(roulette);  // updates at once instead of with the next frame
    EXPECT_EQ(told, 2);
    game.Step(1 / 60.0);
    EXPECT_EQ(told, 2);
}
