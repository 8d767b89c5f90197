#include "dungeons/dungeon_service.h"
#include "support/game_test.h"

using enum GameplayMode;

// Each level has foes, because a wave without one would never end. They have more health than those of the level before, and leave a reward.
TEST(Assets, EveryLevelOfADungeonCanBeFoughtAndPays) {
    GameTest game;
    for (const GameplayMode mode : {gem_dungeon, gold_dungeon, relic_dungeon, trait_dungeon}) {
        const auto& table = DungeonService::Config(mode);
        EXPECT_GT(table.dungeonTime, 0) << engine::EnumName(mode);
        const int last = mode == trait_dungeon ? DungeonConstant::DUNGEON_TRAIT_BOSS_MAX_LEVEL : DungeonConstant::MAX_LEVE_REWARD;
        BigNumber before;
        for (int level = 1; level <= last + 1; ++level) {
            SCOPED_TRACE(testing::Message() << engine::EnumName(mode) << " level " << level);
            const auto wave = table.GetSpawnMessage(level);
            int foes = 0;
            BigNumber health;
            for (const auto& group : wave) {
                foes += group.enemyNumber;
                health = health + group.healthStat;
                EXPECT_TRUE(group.healthStat.IsGreaterThanZero() && group.attackStat.IsGreaterThanZero());
            }
            ASSERT_GT(foes, 0);
            ASSERT_GT(health, before);
            before = health;
            const auto reward = PlayerService::Of<DungeonService>().GetDungeonClearReward(mode, level);
            ASSERT_FALSE(reward.empty());
            EXPECT_TRUE(reward.front().ResourceBigNumber.IsGreaterThanZero());
        }
    }
}
