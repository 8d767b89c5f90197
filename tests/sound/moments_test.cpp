// What a player expects to hear while he plays.
#include "battle/hero/player_bridges.h"
#include "economy/money_type.h"
#include "economy/resource_item.h"
#include "engine/sound.h"
#include "foundation/ui/ui_service.h"
#include "support/game_test.h"

TEST(Moments, AreHeardWhenTheyComeAndNotBefore) {
    GameTest game;
    game.Start();
    const ResourceItem gold(MoneyType::gold, BigNumber(UnitType::normal, 5));
    const struct {
        const char* clip;
        std::function<void()> moment;
    } cases[] = {
        {"pickup_gold", [&] { UIService::ShowToastRewards({gold}); }},
        {"congratulation", [&] { UIService::ShowRewards({gold, gold}, false); }},
        {"hero_1_die", [&] { game.Game().World().GetBelow<PlayerStatsBridge>()->ChangeHealth(false, BigNumber(UnitType::normal, 1000000), false); }},
    };
    for (const auto& [clip, moment] : cases) {
        EXPECT_FALSE(game.Game().GetSound().IsPlaying(clip)) << clip;
        moment();
        game.Play(0.1);
        EXPECT_TRUE(game.Game().GetSound().IsPlaying(clip)) << clip;
    }
}
