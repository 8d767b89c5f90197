#pragma once
#include "playerdata/base_player_component.h"
#include "sidemodes/tower/mini_game_config_data.h"

// A place on the board, from the upper left.
struct Array2DIndex {
    int32_t row = 0, col = 0;
    std::string ToString() const { return std::to_string(row) + "_" + std::to_string(col); }
    bool IsOnBoard() const { return row >= 0 && row < MiniGameConstant::ROW && col >= 0 && col < MiniGameConstant::COLUMN; }
    friend bool operator==(const Array2DIndex&, const Array2DIndex&) = default;
    DESCRIBE(Array2DIndex, (row, Key("row_index")), (col, Key("column_index")))
};

// A patch of fog. What a damaged record does not say counts as done: nothing is paid for it.
struct PlayerMiniGameWeb {
    int32_t Row = 0, Column = 0;
    bool HasReward = true, IsClaimedReward = true, IsOpened = true;
    ResourceItem Reward = MiniGame::NoReward();

    Array2DIndex Index() const { return {Row, Column}; }
    void Hide(const ResourceItem& reward);  // under new fog
    bool CanClaim() const { return IsOpened && HasReward && !IsClaimedReward; }
    DESCRIBE(PlayerMiniGameWeb, (Row, Key("row")), (Column, Key("column")), (HasReward, Key("has_reward")),
        (IsClaimedReward, Key("is_claimed_reward")), (IsOpened, Key("is_opened")), (Reward, Key("reward")))
};

struct PlayerMiniGameChest {
    bool IsClaimedRewardChest = true;
    RarityEnum ChestGrade = RarityEnum::common;
    std::vector<Array2DIndex> WebsOwnChest;  // the patches that lie on it; none while a script has not shown it
    std::deque<bool> ChestCellResults;       // what the turns of the key have brought; none before the first
    DESCRIBE(PlayerMiniGameChest, (IsClaimedRewardChest, Key("is_claimed_reward_chest")), (ChestGrade, Key("chest_grade")),
        (WebsOwnChest, Key("webs_own_chest")), (ChestCellResults, Key("chest_cell_results")))
};

struct PlayerMiniGameCollection : BasePlayerComponent {
    engine::Dictionary<std::string, PlayerMiniGameWeb> MiniGameWebs;  // by Array2DIndex::ToString
    int32_t Floor = 1;                                                // where he began
    int32_t NewFloor = 1;
    MiniGameRoomType RoomType = MiniGameRoomType::normal;
    DateTime LastTimeRegenKey;       // since when the next torch is on its way
    int32_t RewardClaimedCount = 0;  // on this floor
    int32_t NumberOfWatchAd = 0;     // today
    DateTime TimeRefresh;
    int32_t NumberDestroyFog = 0;  // ever
    PlayerMiniGameChest Chest;
    int32_t ProgressRewardsClaimed = 0;  // up to this floor
    bool IsShowTutorial = false;         // he has read how it goes
    int32_t StepTutorial = 1;            // the next of a scripted floor
    bool CanPlayTutorial = false;

    void AddNumberDestroyFog(int patches);
    // A new floor, or the same laid out anew: fog on every patch, a closed chest, nothing below yet.
    void Lay(int floor, MiniGameRoomType roomType, RarityEnum chestGrade, std::vector<Array2DIndex> websOwnChest);
    DESCRIBE(PlayerMiniGameCollection, (MiniGameWebs, Key("web_data")), (Floor, Key("floor")), (NewFloor, Key("new_floor")),
        (RoomType, Key("room_type")), (LastTimeRegenKey, Key("last_time_regen_key")), (RewardClaimedCount, Key("reward_claimed_count")),
        (NumberOfWatchAd, Key("number_of_watch_ad")), (TimeRefresh, Key("time_refresh")), (NumberDestroyFog, Key("number_destroy_fog")),
        (Chest, Key("chest")), (ProgressRewardsClaimed, Key("progress_reward_claimed")), (IsShowTutorial, Key("is_show_tutorial")),
        (StepTutorial, Key("step_tutorial")), (CanPlayTutorial, Key("can_play_tutorial")))
};
