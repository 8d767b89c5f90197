// What the rules of the tower need of its tables.
#include <set>

#include "foundation/localize_service.h"
#include "shop/membership/membership_service.h"
#include "shop/packs/shop_pack_element.h"
#include "sidemodes/tower/gameplay_minigame_ui.h"
#include "support/game_test.h"

TEST(Assets, EveryFloorOfTheTowerCanBePlayedToItsEnd) {
    GameTest game;
    LocalizeService::Initialize().Forget();
    const auto& tower = PlayerService::Of<MiniGameService>().Config();
    constexpr int kPatches = MiniGameConstant::ROW * MiniGameConstant::COLUMN;
    std::set<MiniGameRoomType> rooms;
    for (const MiniGameRoomConfig& room : tower.rooms) {
        SCOPED_TRACE(EnumName(room.roomType));
        EXPECT_TRUE(rooms.insert(room.roomType).second) << "two rows";
        EXPECT_TRUE(room.chestSize == 1 || room.chestSize == 2);
        EXPECT_LE(room.maxReward + room.chestSize * room.chestSize, kPatches);
        EXPECT_LE(room.chestStartGrade, RarityEnum::rare);
        for (int turns = 0; turns <= MiniGameConstant::MAX_CHEST_UPGRADE; ++turns)
            EXPECT_FALSE(tower.GetChestRewardByGrade(static_cast<RarityEnum>(static_cast<int>(room.chestStartGrade) + turns)).empty())
                << turns << " turns of the key make a chest that holds nothing";
        EXPECT_TRUE(MiniGameHelper::GetTitle(room.roomType) && MiniGameHelper::GetBoard(room.roomType) &&
                    MiniGameHelper::GetBlockSprite(room.roomType) && MiniGameHelper::GetBanner(room.roomType));
        EXPECT_TRUE(LocalizeService::Has(std::string(EnumName(room.roomType)) + "_room"));
    }

    ASSERT_FALSE(tower.roomRates.empty());
    int from = 1;
    for (const MiniGameRoomUnlockRateCsv& row : tower.roomRates) {
        SCOPED_TRACE(row.level);
        EXPECT_EQ(row.level, from) << "a floor without a row, or with two";
        from = row.maxLevel + 1;
        float sum = 0;
        ASSERT_EQ(row.floors.size(), tower.roomRates.front().floors.size());
        for (size_t i = 0; i < row.floors.size(); ++i) {
            EXPECT_EQ(row.floors[i].roomType, tower.roomRates.front().floors[i].roomType) << "the page shows the names of the first row";
            EXPECT_TRUE(rooms.contains(row.floors[i].roomType));
            sum += row.floors[i].rate;
        }
        EXPECT_NEAR(sum, 1, 1e-4);
    }
    EXPECT_EQ(tower.roomRates.back().maxLevel, MiniGameConstant::INFINITY_LEVEL);

    // The tools found on a floor clear at most three fifths of the next one: otherwise a player could climb for ever.
    double weight = 0, patches = 0;
    for (const MiniGameWebReward& find : tower.finds) {
        ASSERT_FALSE(find.rewards.empty()) << find.id;
        weight += find.rate;
        const ResourceItem reward = find.rewards.front().ToResourceItem();
        for (const MoneyType tool : MiniGameService::TOOLS)
            if (reward == ResourceItem(tool, {}))
                patches += find.rate * reward.ResourceBigNumber.GetValueInDouble() *
                           static_cast<double>(MiniGameService::Reach(tool, {2, 2}).size());
    }
    for (const MiniGameRoomConfig& room : tower.rooms)
        EXPECT_LE(patches / weight * room.maxReward, kPatches * 0.6) << EnumName(room.roomType);
}

TEST(Assets, TheTowersScriptShowsAChestOnEachOfItsFloors) {
    GameTest game;
    const auto& tower = PlayerService::Of<MiniGameService>().Config();
    for (int floor = 1; floor <= MiniGameConstant::LEVEL_TUTORIAL; ++floor) {
        SCOPED_TRACE(floor);
        const MiniGameTutorialFloor& script = tower.GetTutorialFloor(floor);
        const MiniGameRoomConfig& room = tower.GetRoomConfig(script.roomType);
        EXPECT_EQ(script.floor, floor);
        EXPECT_EQ(room.chestSize, 1);
        EXPECT_EQ(static_cast<int>(script.chestResult.size()), MiniGameConstant::MAX_CHEST_UPGRADE);
        EXPECT_EQ(
            static_cast<int>(script.startGrade), static_cast<int>(room.chestStartGrade) + std::ranges::count(script.chestResult, true));
        EXPECT_FALSE(tower.GetChestRewardByGrade(script.startGrade).empty());
        int chests = 0;
        for (const MiniGameTutorialRewardCsv& step : tower.tutorialRewards) {
            if (step.floor != floor) continue;
            EXPECT_TRUE(step.step >= 1 && step.step <= MiniGameConstant::ROW * MiniGameConstant::COLUMN) << step.step;
            EXPECT_NE(step.isChest, !step.rewards.empty()) << step.step << ": a reward would hide the chest";
            chests += step.isChest;
        }
        EXPECT_EQ(chests, 1);
    }
}

TEST(Assets, ThePrizesForFloorsAreThoseThatTheBarShows) {
    GameTest game;
    const auto& tower = PlayerService::Of<MiniGameService>().Config();
    ASSERT_GE(tower.progressRewards.size(), 2u);
    ASSERT_EQ(tower.progressLoop.size(), 1u);
    const MiniGameProgressLoopReward& loop = tower.progressLoop.front();
    ASSERT_TRUE(loop.offset >= 1 && !loop.rewards.empty());
    EXPECT_EQ(tower.progressRewards.back().floor % (loop.offset * static_cast<int>(loop.rewards.size())), 0);
    int last = 0;
    for (const MiniGameProgressReward& row : tower.progressRewards) {
        EXPECT_GT(row.floor, std::exchange(last, row.floor));
        EXPECT_FALSE(row.rewards.empty()) << row.floor;
    }
    EXPECT_FALSE(PlayerService::Of<MembershipService>().IsUnlockInMiniGame(MiniGameConstant::LEVEL_TUTORIAL))
        << "a run by itself knows no script";
}

TEST(Assets, WhoHasNoTorchesIsOfferedSome) {
    GameTest game;
    Object* page = game.Game().GetTemplates().Make("modal_not_enough_torch", &game.Game().Interface(), false);
    ASSERT_TRUE(page);
    const auto& packs = PlayerService::Of<ShopService>().ShopData().limitedPacks;
    const ShopIAPCsv* pack = packs.Find(page->GetBelow<ShopPackElement>()->PackId());
    ASSERT_TRUE(pack);
    EXPECT_EQ(pack->resetType, ShopResetType::daily);
    EXPECT_TRUE(std::ranges::any_of(
        pack->rewards, [](const auto& row) { return row.ToResourceItem() == ResourceItem(MoneyType::mini_game_torch, {}); }));
}
