#include "sidemodes/mine/miner_config_data.h"

#include "economy/random_row.h"
#include "foundation/load_resource_service.h"
#include "uikit/day_stall.h"

ResourceItem MinerMarketItemCsv::GetReward() const { return DayStall::PickItem(reward); }

namespace Miner::Model {

void MinerConfigData::Convert() {
    FillMap(heroRecruitMap, heroRecruits, &MinerHeroRecruitCsv::heroId);
    FillMap(mineIdleConfigCsv, idleLevels, &MineIdleConfigCsv::level);
    if (!idleLevels.empty()) maxMineIdleLevel = idleLevels.back().level;
}

std::vector<MinerMarketItemCsv> MinerConfigData::GetNewMarketItemData(int randomRewardNumber) const {
    std::vector<MinerMarketItemCsv> items, pool;
    for (const MinerMarketItemCsv& row : marketItemList) (row.type == MinerMarketItemType::stable ? items : pool).push_back(row);
    for (int i = 0; i < randomRewardNumber && !pool.empty(); ++i) items.push_back(*PickRandomRow(pool));
    return items;
}

std::optional<int> MinerConfigData::GetExpRequireNextLevel(int currentLevel) const {
    const MineIdleConfigCsv* next = mineIdleConfigCsv.Find(currentLevel + 1);
    return next ? std::optional(next->expRequire) : std::nullopt;
}

int MinerConfigData::GetMineIdleReward(int currentLevel) const {
    const MineIdleConfigCsv* row = mineIdleConfigCsv.Find(currentLevel);
    return row ? row->rewardQuantity : 0;
}

}  // namespace Miner::Model
