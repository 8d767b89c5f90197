#include "sidemodes/tower/mini_game_config_data.h"

#include <algorithm>

#include "economy/random_row.h"

namespace MiniGame {

ResourceItem NoReward() { return {ResourceType::money, MiniGameConstant::NO_REWARD, 0}; }

// The first of the rewards, or NoReward() if there are none.
template <class Rewards>
static ResourceItem First(const Rewards& rewards) {
    return rewards.empty() ? NoReward() : rewards.front().ToResourceItem();
}

// The row whose `member` is `key`; an empty one when there is none.
template <class Row, class Key>
static const Row& RowOf(const std::vector<Row>& rows, Key Row::*member, Key key) {
    static const Row none{};
    const auto found = std::ranges::find(rows, key, member);
    return found == rows.end() ? none : *found;
}

const MiniGameRoomConfig& MiniGameConfigData::GetRoomConfig(MiniGameRoomType roomType) const {
    return RowOf(rooms, &MiniGameRoomConfig::roomType, roomType);
}

// Floors that no row covers have the rooms of the first row.
const MiniGameRoomConfig& MiniGameConfigData::GetNewRandomRoom(int floor) const {
    const auto found = std::ranges::find_if(roomRates, [floor](const auto& row) { return row.IsInLevel(floor); });
    if (found == roomRates.end() && roomRates.empty()) return GetRoomConfig(MiniGameRoomType::normal);
    const MiniGameRoomRate* room = PickRandomRow(found == roomRates.end() ? roomRates.front().floors : found->floors);
    return GetRoomConfig(room ? room->roomType : MiniGameRoomType::normal);
}

ResourceItem MiniGameConfigData::GetRandomTowerWebReward() const {
    const MiniGameWebReward* find = PickRandomRow(finds);
    return find ? First(find->rewards) : NoReward();
}

std::vector<ResourceItem> MiniGameConfigData::GetChestRewardByGrade(RarityEnum grade) const {
    return ToResourceItems(RowOf(chestRewards, &MiniGameChestReward::chestGrade, grade).rewards);
}

// ---------------------------------------------------------------- scripted floors

const MiniGameTutorialFloor& MiniGameConfigData::GetTutorialFloor(int floor) const {
    return RowOf(tutorialFloors, &MiniGameTutorialFloor::floor, floor);
}

const MiniGameTutorialRewardCsv* MiniGameConfigData::FindStep(int floor, int step) const {
    const auto found = std::ranges::find_if(tutorialRewards, [=](const auto& row) { return row.floor == floor && row.step == step; });
    return found == tutorialRewards.end() ? nullptr : &*found;
}

ResourceItem MiniGameConfigData::GetRewardTutorial(int floor, int step) const {
    const MiniGameTutorialRewardCsv* row = FindStep(floor, step);
    return row ? First(row->rewards) : NoReward();
}

bool MiniGameConfigData::IsHaveChestAtStep(int floor, int step) const {
    const MiniGameTutorialRewardCsv* row = FindStep(floor, step);
    return row && row->isChest;
}

// ---------------------------------------------------------------- prizes for floors

ProgressReward MiniGameConfigData::GetMilestone(int index) const {
    const int fixed = static_cast<int>(progressRewards.size());
    if (index < fixed)
        return {progressRewards[static_cast<size_t>(index)].floor, First(progressRewards[static_cast<size_t>(index)].rewards)};
    if (fixed == 0 || progressLoop.empty() || progressLoop.front().rewards.empty()) return {INT32_MAX, NoReward()};
    const MiniGameProgressLoopReward& loop = progressLoop.front();
    const int turn = index - fixed;
    return {progressRewards.back().floor + loop.offset * (turn + 1),
        loop.rewards[static_cast<size_t>(turn) % loop.rewards.size()].ToResourceItem()};
}

int MiniGameConfigData::CountMilestones(int floor) const {
    const int fixed = static_cast<int>(std::ranges::count_if(progressRewards, [floor](const auto& row) { return row.floor <= floor; }));
    if (progressLoop.empty() || progressLoop.front().offset < 1 || fixed < static_cast<int>(progressRewards.size()) || fixed == 0)
        return fixed;
    return fixed + (floor - progressRewards.back().floor) / progressLoop.front().offset;
}

}  // namespace MiniGame
