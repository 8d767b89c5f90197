#pragma once
#include "economy/resource_item.h"
#include "foundation/rarity_enum.h"

struct MiniGameConstant {
    static constexpr int INFINITY_LEVEL = -1;  // the last floor of a row that has none
    static constexpr int ROW = 6, COLUMN = 6;
    static constexpr int MAX_CHEST_UPGRADE = 4;
    static constexpr float RATE_CHEST_UPGRADE = 0.3f;
    static constexpr int LEVEL_TUTORIAL = 2;      // the last floor that follows a script
    static constexpr int LAST_FLOOR = 1'000'000;  // nobody comes so far
    static constexpr int NO_REWARD = -1;          // the id of the item that stands for nothing
};

ENUM(MiniGameRoomType, normal, strange, special, mysterious)

struct MiniGameRoomRate {
    MiniGameRoomType roomType = MiniGameRoomType::normal;
    float rate = 0;
    DESCRIBE(MiniGameRoomRate, roomType, rate)
};

// Which rooms there are from one floor to another.
struct MiniGameRoomUnlockRateCsv {
    int32_t level = 0, maxLevel = MiniGameConstant::INFINITY_LEVEL;
    std::vector<MiniGameRoomRate> floors;
    bool IsInLevel(int floor) const { return floor >= level && (maxLevel == MiniGameConstant::INFINITY_LEVEL || floor <= maxLevel); }
    DESCRIBE(MiniGameRoomUnlockRateCsv, level, maxLevel, floors)
};

// What a patch of fog may hide.
struct MiniGameWebReward {
    int32_t id = 0;
    float rate = 0;
    std::vector<ResourceItemCsv2> rewards;  // the first counts
    DESCRIBE(MiniGameWebReward, id, rate, rewards)
};

struct MiniGameRoomConfig {
    MiniGameRoomType roomType = MiniGameRoomType::normal;
    int32_t maxReward = 0;  // so many patches hide something
    int32_t chestSize = 1;  // patches along its side
    RarityEnum chestStartGrade = RarityEnum::common;
    DESCRIBE(MiniGameRoomConfig, roomType, maxReward, chestSize, chestStartGrade)
};

struct MiniGameChestReward {
    RarityEnum chestGrade = RarityEnum::common;
    std::vector<ResourceItemCsv2> rewards;
    DESCRIBE(MiniGameChestReward, chestGrade, rewards)
};

struct MiniGameProgressReward {
    int32_t floor = 0;
    std::vector<ResourceItemCsv2> rewards;  // the first counts
    DESCRIBE(MiniGameProgressReward, floor, rewards)
};

// Prizes after the last MiniGameProgressReward: one every `offset` floors, taken from `rewards` in turn.
struct MiniGameProgressLoopReward {
    int32_t offset = 0;
    std::vector<ResourceItemCsv2> rewards;
    DESCRIBE(MiniGameProgressLoopReward, offset, rewards)
};

// On a scripted floor: what comes out from under the first patch that is cleared, the second, and so on, wherever they lie.
struct MiniGameTutorialRewardCsv {
    int32_t floor = 0, step = 0;
    std::vector<ResourceItemCsv2> rewards;  // the first counts
    bool isChest = false;
    DESCRIBE(MiniGameTutorialRewardCsv, floor, step, rewards, isChest)
};

struct MiniGameTutorialFloor {
    int32_t floor = 0;
    MiniGameRoomType roomType = MiniGameRoomType::normal;
    std::deque<bool> chestResult;                // what each turn of the key brings
    RarityEnum startGrade = RarityEnum::common;  // the chest's grade after these turns
    DESCRIBE(MiniGameTutorialFloor, floor, roomType, chestResult, startGrade)
};

// A prize for reaching a floor.
struct ProgressReward {
    int Floor = 0;
    ResourceItem Reward;
};

namespace MiniGame {

struct MiniGameConfigData {
    int32_t maxKey = 0;      // torches, before bonuses
    float keyRegenTime = 0;  // seconds for the next, before bonuses
    int32_t maxNumberWatchAdsTorch = 0, torchAdRewards = 0;
    std::vector<MiniGameRoomUnlockRateCsv> roomRates;
    std::vector<MiniGameWebReward> finds;
    std::vector<MiniGameRoomConfig> rooms;
    std::vector<MiniGameChestReward> chestRewards;
    std::vector<MiniGameProgressReward> progressRewards;
    std::vector<MiniGameProgressLoopReward> progressLoop;
    std::vector<MiniGameTutorialFloor> tutorialFloors;
    std::vector<MiniGameTutorialRewardCsv> tutorialRewards;

    const MiniGameRoomConfig& GetRoomConfig(MiniGameRoomType roomType) const;
    const MiniGameRoomConfig& GetNewRandomRoom(int floor) const;
    ResourceItem GetRandomTowerWebReward() const;
    std::vector<ResourceItem> GetChestRewardByGrade(RarityEnum grade) const;

    const MiniGameTutorialFloor& GetTutorialFloor(int floor) const;
    ResourceItem GetRewardTutorial(int floor, int step) const;
    bool IsHaveChestAtStep(int floor, int step) const;

    // The prizes for floors in their order, without an end.
    ProgressReward GetMilestone(int index) const;
    int CountMilestones(int floor) const;  // that lie on it or below
    DESCRIBE(MiniGameConfigData, maxKey, keyRegenTime, maxNumberWatchAdsTorch, torchAdRewards, roomRates, finds, rooms, chestRewards,
        progressRewards, progressLoop, tutorialFloors, tutorialRewards)

private:
    const MiniGameTutorialRewardCsv* FindStep(int floor, int step) const;
};

// The item that stands for nothing.
ResourceItem NoReward();

}  // namespace MiniGame
