#include <algorithm>
#include <set>

#include "assets/bonuses.h"
#include "growth/talents/alchemy_service.h"
#include "growth/talents/mastery_service.h"
#include "heroes/roster/hero_looks.h"
#include "support/game_test.h"

// Every node can be reached, can be paid for, and gives what its picture and its words promise.
TEST(Assets, EveryTalentCanBeReachedAndCounts) {
    GameTest game;
    const auto check = [](TalentTree& tree, EffectSource source, size_t count) {
        SCOPED_TRACE(engine::EnumName(source));
        EXPECT_EQ(tree.Nodes().size(), count);
        std::set<int> known, endless;
        for (const TalentNode& node : tree.Nodes()) {
            SCOPED_TRACE(node.id);
            // Only the first node requires no other, since CanReset looks at it alone. All others come after the nodes that they require.
            EXPECT_EQ(node.buffIdRequires.empty(), known.empty());
            for (const auto& before : node.buffIdRequires) {
                EXPECT_TRUE(known.contains(before.requireBuffId));
                EXPECT_FALSE(endless.contains(before.requireBuffId)) << "the line to it would never light up";
                EXPECT_EQ(before.requireBuffIdLevel, tree.Find(before.requireBuffId)->levelMax)
                    << "the line would light up at another level";
            }
            EXPECT_TRUE(known.insert(node.id).second);
            if (node.IsEndless()) endless.insert(node.id);
            EXPECT_NE(node.levelMax, 0);
            EXPECT_GE(node.cost, 1);
            const engine::Sprite* icon = HeroLooks::EffectIcon(node.effectType, node.effectTargetId);
            ASSERT_TRUE(icon);
            if (source != EffectSource::ALCHEMY)
                EXPECT_TRUE(engine::Game::Current().GetAtlases().FindOrNone("rigging", icon->name)) << "no prop for " << icon->name;
            EXPECT_NE(node.effectTarget, EffectTarget::enemy);
            ExpectEveryBonusCounts(source, "node " + std::to_string(node.id), {node.GetEffectData(1)});
        }
    };
    auto& heroes = PlayerService::Of<MasteryService>();
    check(heroes.Mastery(), EffectSource::MASTERY, 45);
    check(heroes.Ascension(), EffectSource::ASCENSION, 32);
    check(PlayerService::Of<AlchemyService>(), EffectSource::ALCHEMY, 37);
}
