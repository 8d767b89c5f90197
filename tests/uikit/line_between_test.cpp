#include "uikit/line_between.h"

#include "engine/draw/canvas.h"
#include "engine/painter.h"
#include "support/game_test.h"

// The line is red, so a red pixel shows that it runs there. It must follow its ends when they move.
TEST(LineBetween, HoldsOnToBothEndsWhileTheyMove) {
    GameTest game;
    engine::Object& all = game.Game().Interface();
    engine::Object* list = engine::Object::Make("list", &all);
    engine::Object* ends[] = {engine::Object::Make("one", list), engine::Object::Make("other", list)};
    ends[0]->JumpTo({-300, 0});
    ends[1]->JumpTo({300, 0});
    auto* line = engine::Object::Make("line", &all)->Add<LineBetween>();
    line->SetSprite("ui/white");
    line->color = {1, 0, 0, 1};
    line->Join(*ends[0], *ends[1]);

    engine::Window window({.offscreen = true});
    engine::Canvas canvas(window, game.Game().GetFonts());
    engine::Painter painter(canvas);
    const auto isThere = [&](engine::Vec2 fromMiddle) {
        canvas.Begin({0, 0, 0, 1});
        painter.Paint(game.Game());
        canvas.End();
        return canvas.PixelAt(canvas.Size() / 2 + fromMiddle).r > .5f;
    };
    EXPECT_TRUE(isThere({-295, 0}) && isThere({295, 0}));
    EXPECT_FALSE(isThere({-310, 0}) || isThere({310, 0}));
    list->JumpTo({0, 200});        // moves the list with both ends
    ends[1]->JumpTo({-300, 400});  // moves one end by itself
    EXPECT_TRUE(isThere({-300, 205}) && isThere({-300, 595}));
    EXPECT_FALSE(isThere({0, 0}) || isThere({0, 200}) || isThere({-300, 610}));
    ends[1]->SetActive(false);
    EXPECT_FALSE(isThere({-300, 400}));
}
