#include "engine/clip_player.h"
#include "support/expect_error.h"
#include "support/game_test.h"

using engine::Object;

TEST(Clips, MoveAnObjectAndLeaveItAsItWas) {
    const ExpectError expected("no such clip");
    GameTest game;
    Object* card = Object::Make("card", &game.Game().Interface());
    card->SetScale(2);
    auto* player = card->Add<engine::ClipPlayer>();
    EXPECT_FALSE(player->Play("no such clip"));
    ASSERT_TRUE(player->Play("press"));
    game.Play(0.04);
    EXPECT_LT(card->Scale().x, 1.9f);
    ASSERT_TRUE(player->Play("press")) << "anew, from the pose before";
    game.Play(0.2);
    EXPECT_FALSE(player->IsPlaying());
    EXPECT_EQ(card->Scale().x, 2);
    player->Play("press", true);
    game.Play(1);
    EXPECT_TRUE(player->IsPlaying());
    card->SetActive(false);
    EXPECT_EQ(card->Scale().x, 2);
}

TEST(Scenes, ClearTheStageOfAllThatDoesNotSurvive) {
    GameTest game;
    engine::Ref<Object> goes = Object::Make("goes", &game.Game().World()), stays = Object::Make("stays", &game.Game().World());
    engine::Ref<Object> view = Object::Make("view", &game.Game().Interface());
    stays->survives = true;
    game.Game().LoadScene(1);
    EXPECT_FALSE(goes);
    EXPECT_TRUE(stays);
    EXPECT_TRUE(view);
}
