#include "campaign/idle/idle_reward_config_data.h"

#include <cmath>

#include "engine/game.h"

namespace IdleReward {

ResourceType IdleRewardConfigCsv::GetRandomResourceType() const {
    return resourceType.empty() ? ResourceType::money : engine::Game::Current().GetRandom().Pick(resourceType);
}

ResourceItem IdleRewardCsv::GetGoldReward(float share) const { return {MoneyType::gold, BigNumber(goldReward) * share}; }

std::vector<ResourceItem> IdleRewardCsv::GetMoneyRewards(float share) const {
    std::vector<ResourceItem> rewards{GetGoldReward(share)};
    const int keys = (BigNumber(traitReward) * share).GetValueInInteger();
    if (keys > 0) rewards.emplace_back(ResourceType::money, static_cast<int>(MoneyType::trait_key), keys);
    return rewards;
}

std::map<RarityEnum, int> IdleRewardCsv::GetItemRewardNumber(float share) const {
    std::map<RarityEnum, int> numbers;
    const int32_t rows[] = {commonReward, uncommonReward, rareReward, epicReward, legendaryReward};
    for (int rarity = 0; rarity < 5; ++rarity)
        if (const int count = static_cast<int>(std::floor(static_cast<float>(rows[rarity]) * share)); count > 0)
            numbers[static_cast<RarityEnum>(rarity)] = count;
    return numbers;
}

void IdleRewardCampaignConfig::Convert() {
    for (const IdleRewardCsv& row : rewards) {
        rewardMap.emplace(row.campaignId, row);
        maxCampaignId = row.campaignId;
    }
}

const IdleRewardCsv& IdleRewardCampaignConfig::GetLastReward() const {
    static const IdleRewardCsv none;
    return rewards.empty() ? none : rewards.back();
}

const IdleRewardCsv& IdleRewardCampaignConfig::GetIdleRewardCsv(int campaignLevel) const {
    const auto row = rewardMap.find(campaignLevel);
    return row == rewardMap.end() ? GetLastReward() : row->second;
}

}  // namespace IdleReward
