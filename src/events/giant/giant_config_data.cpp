#include "events/giant/giant_config_data.h"

#include <algorithm>

#include "economy/random_row.h"
#include "uikit/day_stall.h"

namespace EventAngryGiant {

namespace {

template <class List>
const List& RowsOfRank(const std::map<EventAngryGiantRankType, List>& map, EventAngryGiantRankType rank) {
    static const List none{};
    auto found = map.find(rank);
    if (found == map.end()) found = map.find(EventAngryGiantConstant::DEFAULT_RANK);
    return found == map.end() ? none : found->second;
}

// The row of this level. Levels above the last row get the last, and levels below the first row get the first.
template <class Row>
const Row& RowOfLevel(const std::map<int, Row>& levels, int level) {
    static const Row none{};
    if (levels.empty()) return none;
    if (const auto found = levels.find(level); found != levels.end()) return found->second;
    return level > levels.rbegin()->first ? levels.rbegin()->second : levels.begin()->second;
}

template <class Ranks, class Map>
void FillLevels(const Ranks& ranks, Map& map) {  // fills a map that finds the row of a rank and level
    for (const auto& rank : ranks) {
        const auto [levels, isNew] = map.try_emplace(rank.rankType);
        if (isNew)
            for (const auto& row : rank.levelData) levels->second.emplace(row.level, row);
    }
}

}  // namespace

ResourceItem AngryGiantShopRewardCsv::GetReward() const { return DayStall::PickItem(reward); }

void EventAngryGiantConfigData::Convert() {
    if (!configs.empty()) config = configs.back();
    if (!specialPackBonuses.empty()) specialPackBonus = specialPackBonuses.back();
    if (!shopHeroes.empty()) angryGiantShopHeroCsv = shopHeroes.front();
    FillLevels(battleConfigs, battleConfigMap);
    FillLevels(battleRewards, battleRewardMap);
    for (const AngryGiantRankCsv& rank : rankConfigs) rankConfigMap.emplace(rank.rankType, rank.rankPosition);
    for (const BotName& name : names) botNames.push_back(name.botName);
}

const AngryGiantBattleLevelCsv& EventAngryGiantConfigData::GetBattleLevelData(Rank rankType, int level) const {
    return RowOfLevel(RowsOfRank(battleConfigMap, rankType), level);
}
const AngryGiantBattleRewardLevelCsv& EventAngryGiantConfigData::GetBattleRewardLevelData(Rank rankType, int level) const {
    return RowOfLevel(RowsOfRank(battleRewardMap, rankType), level);
}

const AngryGiantRankPositionCsv& EventAngryGiantConfigData::GetRankPositionData(Rank rankType, int rankPosition) const {
    static const AngryGiantRankPositionCsv none{};
    const auto& places = RowsOfRank(rankConfigMap, rankType);
    const auto found = std::ranges::find(places, rankPosition, &AngryGiantRankPositionCsv::rankPosition);
    return found != places.end() ? *found : places.empty() ? none : places.back();
}

const AngryGiantRankPlayerCsv& EventAngryGiantConfigData::GetAngryGiantRankBot(Rank rankType) const {
    static const AngryGiantRankPlayerCsv none{};
    const auto found = std::ranges::find(rankPlayerList, rankType, &AngryGiantRankPlayerCsv::rankType);
    return found != rankPlayerList.end() ? *found : rankPlayerList.empty() ? none : rankPlayerList.front();
}

// The trophies of a rival with so many wins and defeats. Each win pays for its level and leads to the next; every defeat pays as much as
// the level below the last win.
int EventAngryGiantConfigData::GetBotTotalTrophyOfRank(Rank rankType, int winNumber, int loseNumber) const {
    int total = loseNumber * GetBattleRewardLevelData(rankType, std::max(winNumber - 1, 0)).trophyReward;
    for (int level = 1; level <= winNumber; ++level) total += GetBattleRewardLevelData(rankType, level).trophyReward;
    return total;
}

std::vector<AngryGiantShopRewardCsv> EventAngryGiantConfigData::GetNewShopDailyRewardData(int rewardNumber) const {
    std::vector<AngryGiantShopRewardCsv> drawn;
    for (int i = 0; i < rewardNumber && !shopDailyRewards.empty(); ++i) drawn.push_back(*PickRandomRow(shopDailyRewards));
    return drawn;
}

}  // namespace EventAngryGiant
