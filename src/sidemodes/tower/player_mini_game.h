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

// A patch of fog. What a damaged record lacks counts as opened and claimed, so that nothing is paid for it.
struct PlayerMiniGameWeb {
    int32_t Row = 0, Column = 0;
    bool HasReward = true, IsClaimedReward = true, IsOpened = true;  // IsOpened: the fog is cleared
    ResourceItem Reward = MiniGame::NoReward();

    Array2DIndex Index() const { return {Row, Column}; }
    void Hide(const ResourceItem& reward);  // sets what the player finds under this patch; NoReward(): nothing
    bool CanClaim() const { return IsOpened && HasReward && !IsClaimedReward; }
    DESCRIBE(PlayerMiniGameWeb, (Row, Key("row")), (Column, Key("column")), (HasReward, Key("has_reward")),
        (IsClaimedReward, Key("is_claimed_reward")), (IsOpened, Key("is_opened")), (Reward, Key("reward")))
};

struct PlayerMiniGameChest {
    bool IsClaimedRewardChest = true;
    RarityEnum ChestGrade = RarityEnum::common;
    // The patches of fog that cover the chest. On a floor of the tutorial it is empty until the tutorial puts the chest there.
    std::vector<Array2DIndex> WebsOwnChest;
    std::deque<bool> ChestCellResults;  // whether each turn of the key makes the chest better; empty until the results have been rolled
    DESCRIBE(PlayerMiniGameChest, (IsClaimedRewardChest, Key("is_claimed_reward_chest")), (ChestGrade, Key("chest_grade")),
        (WebsOwnChest, Key("webs_own_chest")), (ChestCellResults, Key("chest_cell_results")))
};

struct PlayerMiniGameCollection : BasePlayerComponent {
    engine::Dictionary<std::string, PlayerMiniGameWeb> MiniGameWebs;  // the patches of fog, by Array2DIndex::ToString
    int32_t Floor = 1;                                     // the tower's floor on which a new player begins; NewFloor is the present one
    int32_t NewFloor = 1;                                  // the floor on which the player is
    MiniGameRoomType RoomType = MiniGameRoomType::normal;  // what kind of room the present floor has
    DateTime LastTimeRegenKey;                             // when the wait for the next torch began; "key" is another word for torch here
    int32_t RewardClaimedCount = 0;                        // rewards claimed on this floor
    int32_t NumberOfWatchAd = 0;                           // ads watched today to get torches
    DateTime TimeRefresh;                                  // the day to which NumberOfWatchAd belongs
    int32_t NumberDestroyFog = 0;                          // patches cleared in all
    PlayerMiniGameChest Chest;
    int32_t ProgressRewardsClaimed = 0;  // the highest floor whose prize has been claimed
    bool IsShowTutorial = false;         // whether the player has seen the instructions
    int32_t StepTutorial = 1;            // the next step of a scripted floor
    bool CanPlayTutorial = false;        // whether the first floors follow a script

    void AddNumberDestroyFog(int patches);  // adds to the number of patches from which the player has ever cleared the fog
    // Lays out a floor anew: fog on every patch, a closed chest, and no rewards under the fog yet.
    void LayOutFloor(int floor, MiniGameRoomType roomType, RarityEnum chestGrade, std::vector<Array2DIndex> websOwnChest);
    DESCRIBE(PlayerMiniGameCollection, (MiniGameWebs, Key("web_data")), (Floor, Key("floor")), (NewFloor, Key("new_floor")),
        (RoomType, Key("room_type")), (LastTimeRegenKey, Key("last_time_regen_key")), (RewardClaimedCount, Key("reward_claimed_count")),
        (NumberOfWatchAd, Key("number_of_watch_ad")), (TimeRefresh, Key("time_refresh")), (NumberDestroyFog, Key("number_destroy_fog")),
        (Chest, Key("chest")), (ProgressRewardsClaimed, Key("progress_reward_claimed")), (IsShowTutorial, Key("is_show_tutorial")),
        (StepTutorial, Key("step_tutorial")), (CanPlayTutorial, Key("can_play_tutorial")))
};
