#include "sidemodes/tower/player_mini_game.h"

void PlayerMiniGameWeb::Hide(const ResourceItem& reward) {
    HasReward = reward.ResourceId != MiniGameConstant::NO_REWARD;
    IsClaimedReward = false;
    Reward = reward;
}

void PlayerMiniGameCollection::AddNumberDestroyFog(int patches) {
    NumberDestroyFog = static_cast<int32_t>(std::min<int64_t>(INT32_MAX, int64_t{NumberDestroyFog} + patches));
}

void PlayerMiniGameCollection::LayOutFloor(
    int floor, MiniGameRoomType roomType, RarityEnum chestGrade, std::vector<Array2DIndex> websOwnChest) {
    NewFloor = floor;
    RoomType = roomType;
    RewardClaimedCount = 0;
    StepTutorial = 1;
    Chest = {.IsClaimedRewardChest = false, .ChestGrade = chestGrade, .WebsOwnChest = std::move(websOwnChest)};
    MiniGameWebs.clear();
    for (int32_t row = 0; row < MiniGameConstant::ROW; ++row)
        for (int32_t col = 0; col < MiniGameConstant::COLUMN; ++col) {
            PlayerMiniGameWeb& web = MiniGameWebs[Array2DIndex{row, col}.ToString()];
            web.Row = row, web.Column = col, web.IsOpened = false;
            web.Hide(MiniGame::NoReward());
        }
}
