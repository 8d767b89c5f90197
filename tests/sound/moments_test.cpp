// What a player expects to hear while he plays.
#include "battle/hero/player_bridges.h"
#include "economy/money_type.h"
#include "economy/resource_item.h"
#include "engine/sound.h"
#include "economy/resource_service.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/ui/ui_service.h"
#include "support/game_test.h"

extern const ModalType modal_roulette;

using Sound::SoundManager;

TEST(Moments, AreHeardWhenTheyComeAndNotBefore) {
    GameTest game;
    game.Start();
    game.Play(1);  // the curtain opens
    const ResourceItem gold(MoneyType::gold, BigNumber(UnitType::normal, 5));
    const struct {
        const char* clip;
        std::function<void()> moment;  // brings about the moment in which the clip must be heard
    } cases[] = {
        {"pickup_gold", [&] { UIService::ShowToastRewards({gold}); }},
        {"congratulation",
            [&] {
                UIService::ShowRewards({gold, gold}, false);
            }},
        {"hero_1_die",
            [&] { game.Game().World().GetBelow<PlayerStatsBridge>()->ChangeHealth(false, BigNumber(UnitType::normal, 1000000), false); }},
    };
    for (const auto& [clip, moment] : cases) {
        EXPECT_FALSE(game.Game().GetSound().IsPlaying(clip)) << clip;
        moment();
        game.Play(0.1);
        EXPECT_TRUE(game.Game().GetSound().IsPlaying(clip)) << clip;
    }
}

TEST(Moments, APlaceBringsItsMusicAndTheFightsComesBack) {
    GameTest game;
    game.Start();
    SoundManager& manager = SingleBehaviour::Of<SoundManager>();
    engine::SoundPlayer& player = game.Game().GetSound();
    ASSERT_TRUE(player.IsPlaying("bgm_normal_stage"));
    UIService::OpenModal(modal_roulette);
    game.Play(1);
    EXPECT_TRUE(player.IsPlaying("bgm_fair"));
    manager.PlayMusic(AudioUtility::GetAudioClip(AudioClipName::bgm_boss_stage));  // a boss appears behind the open page
    EXPECT_TRUE(player.IsPlaying("bgm_fair"));
    UIService::CloseModal();
    game.Play(1);
    EXPECT_TRUE(player.IsPlaying("bgm_boss_stage"));
}

TEST(Moments, ANewHeroIsGreetedUntilSomebodyTaps) {
    GameTest game;
    game.Start();
    ResourceService::AddAll({{ResourceType::hero, 103, 1}}, EarnSource::cheat, "", ResourceFromType::cheat);
    EXPECT_TRUE(game.PlayUntil([&] { return game.IsShown("activity_preview_hero/figure"); }, 10));
    EXPECT_TRUE(game.Game().GetSound().IsPlaying("hero_joins"));
    game.Tap("activity_preview_hero");
    game.Play(0.5);
    EXPECT_FALSE(game.IsShown("activity_preview_hero"));
    // The same hero is given once more. He is not greeted again, as the player owns him by now.
    ResourceService::AddAll({{ResourceType::hero, 103, 1}}, EarnSource::cheat, "", ResourceFromType::cheat);
    game.Play(0.5);
    EXPECT_FALSE(game.IsShown("activity_preview_hero"));
}
