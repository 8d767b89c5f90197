#include "home/mainmenu/side_buttons.h"

#include <map>

#include "support/game_test.h"

// Shows all buttons that there can be at the sides, on a short, a usual and a long screen.
TEST(BesideTheStage, FourASideAndTheRestBehindOneButton) {
    for (const float height : {1440.0f, 1920.0f, 2400.0f}) {
        GameTest game({.screen = {1080, height}});
        game.Start();
        game.Play(1);
        auto* sides = game.Game().Interface().GetBelow<SideButtons>();
        ASSERT_TRUE(sides);
        EXPECT_FALSE(game.IsShown("moreBtn"));
        std::vector<BaseButtonUI*> all;
        sides->Owner().GetAllBelow(all);
        std::erase_if(all, [&](const BaseButtonUI* button) { return button == sides->moreBtn.Get(); });
        for (BaseButtonUI* button : all) button->Owner().SetActive(true);
        game.Play(0.1);
        EXPECT_TRUE(game.IsShown("moreBtn"));
        for (BaseButtonUI* button : all) button->SetNoti(false);
        game.Play(0.1);
        EXPECT_FALSE(sides->moreBtn->_noti->IsActive());
        int outside = 0;
        BaseButtonUI* hidden = nullptr;
        for (BaseButtonUI* button : all) {
            if (!button->Owner().IsActive()) {
                hidden = button;
                continue;
            }
            ++outside;
            EXPECT_GT(button->Owner().WorldRect().y, height / 2 + 60) << button->Owner().Name() << " lies over the ramp at " << height;
        }
        EXPECT_EQ(outside, 7);
        ASSERT_TRUE(hidden);
        hidden->SetNoti(true);
        game.Play(0.1);
        EXPECT_TRUE(sides->moreBtn->_noti->IsActive()) << "its dot shines for all that are folded away";
        game.Tap("moreBtn");
        game.Play(0.5);
        EXPECT_TRUE(hidden->IsActive());
        game.Back();
        game.Play(0.5);
        EXPECT_FALSE(hidden->IsActive());
        EXPECT_EQ(UIService::GetModalCountActive(UiConstant::Modals), 0) << "asked whether to leave the game";
    }
}

// The chest's button appears and disappears by itself. The others must keep their places, so that nobody taps the wrong one.
TEST(BesideTheStage, OfWhatIsThereNothingMovesWhenTheChestComesOrGoes) {
    GameTest game;
    game.Start();
    game.Play(1);
    auto* sides = game.Game().Interface().GetBelow<SideButtons>();
    ASSERT_TRUE(sides);
    std::vector<BaseButtonUI*> all;
    sides->Owner().GetAllBelow(all);
    Object* chest = nullptr;
    for (BaseButtonUI* button : all) {
        if (button == sides->moreBtn.Get()) continue;
        button->Owner().SetActive(true);
        if (button->Owner().Name() == "idleRewardBtn") chest = &button->Owner();
    }
    ASSERT_TRUE(chest);
    game.Play(0.1);
    std::map<std::string, engine::Vec2> before;
    for (BaseButtonUI* button : all)
        if (button->Owner().IsActive()) before[std::string(button->Owner().Name())] = button->Owner().WorldRect().Center();
    chest->SetActive(false);
    game.Play(0.5);
    for (BaseButtonUI* button : all)
        if (button->Owner().IsActive() && &button->Owner() != chest)
            EXPECT_EQ(before[std::string(button->Owner().Name())].y, button->Owner().WorldRect().Center().y) << button->Owner().Name();
}
