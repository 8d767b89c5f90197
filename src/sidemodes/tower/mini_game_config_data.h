#pragma once
#include "economy/resource_item.h"
#include "foundation/rarity_enum.h"

// Numbers of the tower, which the code also calls the mini game.
struct MiniGameConstant {
    static constexpr int INFINITY_LEVEL = -1;  // maxLevel of a row without a last floor
    static constexpr int ROW = 6, COLUMN = 6;
    static constexpr int MAX_CHEST_UPGRADE = 4;        // how often the key is turned in the lock of a found chest
    static constexpr float RATE_CHEST_UPGRADE = 0.3f;  // chance that a turn of the key makes the chest better
    static constexpr int LEVEL_TUTORIAL = 2;           // the last floor that follows a script
    static constexpr int LAST_FLOOR = 1'000'000;       // more than anybody can reach
    static constexpr int NO_REWARD = -1;               // id of the placeholder item for "no reward"
};

ENUM(MiniGameRoomType, normal, strange, special, mysterious)

// The chance that a new floor is a room of this type.
struct MiniGameRoomRate {
    MiniGameRoomType roomType = MiniGameRoomType::normal;
    float rate = 0;
    DESCRIBE(MiniGameRoomRate, roomType, rate)
};

// How likely each kind of room is on a range of floors.
struct MiniGameRoomUnlockRateCsv {
    int32_t level = 0, maxLevel = MiniGameConstant::INFINITY_LEVEL;  // the first and the last floor with these chances
    std::vector<MiniGameRoomRate> floors;                            // the chance of each kind of room
    // Whether this row applies to the floor.
    bool IsInLevel(int floor) const { return floor >= level && (maxLevel == MiniGameConstant::INFINITY_LEVEL || floor <= maxLevel); }
    DESCRIBE(MiniGameRoomUnlockRateCsv, level, maxLevel, floors)
};

// One of the things that fog may hide.
struct MiniGameWebReward {
    int32_t id = 0;
    float rate = 0;
    std::vector<ResourceItemCsv2> rewards;  // only the first is used
    DESCRIBE(MiniGameWebReward, id, rate, rewards)
};

struct MiniGameRoomConfig {
    MiniGameRoomType roomType = MiniGameRoomType::normal;
    int32_t maxReward = 0;                            // the number of patches that hide something
    int32_t chestSize = 1;                            // patches on each side of the square that the chest covers
    RarityEnum chestStartGrade = RarityEnum::common;  // the chest's grade before the turns of the key, each of which may raise it
    DESCRIBE(MiniGameRoomConfig, roomType, maxReward, chestSize, chestStartGrade)
};

struct MiniGameChestReward {
    RarityEnum chestGrade = RarityEnum::common;
    std::vector<ResourceItemCsv2> rewards;
    DESCRIBE(MiniGameChestReward, chestGrade, rewards)
};

// The prize for reaching this floor.
struct MiniGameProgressReward {
    int32_t floor = 0;
    std::vector<ResourceItemCsv2> rewards;  // only the first is used
    DESCRIBE(MiniGameProgressReward, floor, rewards)
};

// Prizes after the last MiniGameProgressReward: one every `offset` floors, taken from `rewards` in turn.
struct MiniGameProgressLoopReward {
    int32_t offset = 0;
    std::vector<ResourceItemCsv2> rewards;
    DESCRIBE(MiniGameProgressLoopReward, offset, rewards)
};

// What a scripted floor shows under the first patch that is cleared, the second, and so on, wherever the patches lie.
struct MiniGameTutorialRewardCsv {
    int32_t floor = 0, step = 0;
    std::vector<ResourceItemCsv2> rewards;  // only the first is used
    bool isChest = false;
    DESCRIBE(MiniGameTutorialRewardCsv, floor, step, rewards, isChest)
};

// A scripted floor: the kind of its room, and how its chest turns out.
struct MiniGameTutorialFloor {
    int32_t floor = 0;
    MiniGameRoomType roomType = MiniGameRoomType::normal;
    std::deque<bool> chestResult;                // whether each turn of the key makes the chest better
    RarityEnum startGrade = RarityEnum::common;  // despite its name the chest's final grade, after all turns of the key
    DESCRIBE(MiniGameTutorialFloor, floor, roomType, chestResult, startGrade)
};

// A prize for reaching a floor.
struct ProgressReward {
    int Floor = 0;
    ResourceItem Reward;
};

namespace MiniGame {

// The tables of the fly tower.
struct MiniGameConfigData {
    int32_t maxKey = 0;                                      // the number of torches up to which new ones come with time, before bonuses
    float keyRegenTime = 0;                                  // seconds until the next torch comes, before bonuses
    int32_t maxNumberWatchAdsTorch = 0, torchAdRewards = 0;  // ads a day that bring torches, and how many torches each brings
    std::vector<MiniGameRoomUnlockRateCsv> roomRates;        // how likely each kind of room is, from floor to floor
    std::vector<MiniGameWebReward> finds;                    // what fog may hide
    std::vector<MiniGameRoomConfig> rooms;
    std::vector<MiniGameChestReward> chestRewards;
    std::vector<MiniGameProgressReward> progressRewards;
    std::vector<MiniGameProgressLoopReward> progressLoop;  // prizes for the floors above those in progressRewards, again and again
    std::vector<MiniGameTutorialFloor> tutorialFloors;
    std::vector<MiniGameTutorialRewardCsv> tutorialRewards;

    const MiniGameRoomConfig& GetRoomConfig(MiniGameRoomType roomType) const;
    const MiniGameRoomConfig& GetNewRandomRoom(int floor) const;
    ResourceItem GetRandomTowerWebReward() const;  // picks at random what lies under a patch of fog
    std::vector<ResourceItem> GetChestRewardByGrade(RarityEnum grade) const;

    const MiniGameTutorialFloor& GetTutorialFloor(int floor) const;
    ResourceItem GetRewardTutorial(int floor, int step) const;  // what a scripted floor gives at this step
    bool IsHaveChestAtStep(int floor, int step) const;          // whether a scripted floor shows its chest at this step

    // The prize with this index, counted from the lowest floor. The list has no end.
    ProgressReward GetMilestone(int index) const;
    int CountMilestones(int floor) const;  // the number of prizes for this floor and all below it
    DESCRIBE(MiniGameConfigData, maxKey, keyRegenTime, maxNumberWatchAdsTorch, torchAdRewards, roomRates, finds, rooms, chestRewards,
        progressRewards, progressLoop, tutorialFloors, tutorialRewards)

private:
    // What a scripted floor shows under the patch of fog that is cleared at this step; null: nothing.
    const MiniGameTutorialRewardCsv* FindStep(int floor, int step) const;
};

// The placeholder item for "no reward".
ResourceItem NoReward();

}  // namespace MiniGame
