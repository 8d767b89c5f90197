#include "campaign/idle/idle_reward_service.h"

#include <algorithm>

#include "campaign/campaign_config_data.h"
#include "campaign/campaign_service.h"
#include "economy/item_random_service.h"
#include "economy/resource_service.h"
#include "economy/row_of_level.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "foundation/time_sync_service.h"
#include "uikit/unlock_feature_service.h"

using namespace IdleReward;
using Item = ResourceItem;

template <class Table>
static const Table& Load() {
    return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Table>();
}

IdleRewardService::IdleRewardService() : PlayerServiceOf("player_idle_reward") {}

const IdleRewardConfigCsv& IdleRewardService::Config() { return Load<IdleRewardConfigData>().GetConfig(); }

void IdleRewardService::Initialize() {
    CreateOrLoadPlayerCollection();
    GetIdleRewardCsv(PlayerService::Of<CampaignService>().GetMaxStage());
    LoadTablesAhead();
    Listen(MessageId::campaign_reach_new_max_stage, [this](const Message&) { LoadTablesAhead(); });
}

// The idle time of a new player begins now. The record is saved at once: otherwise the idle time would begin at the next start of the game, and
// the first night would pay nothing.
void IdleRewardService::FillNewRecord(PlayerIdleRewardCollection& record) {
    record.LastClaimedTime = TimeService::CurrentTime();
    SavePlayerCollection();
}

// Loads the second half of the table shortly before the player needs it, so that no claim has to wait for it.
void IdleRewardService::LoadTablesAhead() {
    const int left = Config().lastCampaignIdFirstHalf - PlayerService::Of<CampaignService>().GetMaxStage();
    if (left >= 0 && left <= MAX_CAMPAIGN_DIFF) Load<IdleRewardCampaignSecondHalfConfig>();
}

// On stages past the table's end the gold grows by the same factor as the gold that foes leave.
IdleRewardCsv IdleRewardService::GetIdleRewardCsv(int campaignLevel) {
    const bool isFirstHalf = campaignLevel <= Config().lastCampaignIdFirstHalf;
    IdleRewardCsv row = isFirstHalf ? Load<IdleRewardCampaignFirstHalfConfig>().GetIdleRewardCsv(campaignLevel)
                                    : Load<IdleRewardCampaignSecondHalfConfig>().GetIdleRewardCsv(campaignLevel);
    if (const int more = CampaignHelper::GetLevelGap(row.campaignId, campaignLevel); more > 0)
        row.goldReward =
            AmountAfterLevels(BigNumber(row.goldReward), Load<Gameplay::Campaign::CampaignConfigData>().constantData.numberGoldUp, more)
                .ToUnits();
    return row;
}

// ---------------------------------------------------------------- the time since the last claim

double IdleRewardService::GetCurrentIdleTime() {
    PlayerIdleRewardCollection& record = GetRecord();
    const DateTime now = TimeService::CurrentTime();
    // A last claim in the future was made with a wrong clock. It counts as made now, so that the player does not lose days of rewards. While the
    // time server is being asked nothing is changed, as the present clock may be the wrong one.
    if (record.LastClaimedTime > now && Singleton::Of<TimeSyncService>().CanUpdateTime) {
        record.LastClaimedTime = now;
        SavePlayerCollection();
    }
    return std::clamp((now - record.LastClaimedTime).TotalSeconds(), 0.0, GetIdleTimeMax());
}

bool IdleRewardService::IsCanActiveIdleReward() {
    return Singleton::Of<UnlockFeatureService>().IsUnlocked(FeatureType::idle_reward) && GetCurrentIdleTime() >= Config().idleTimeMin;
}

double IdleRewardService::GetTimeUntilReward() { return std::max(0.0, Config().idleTimeMin - GetCurrentIdleTime()); }

bool IdleRewardService::CanHaveExtraRewards() { return GetCurrentIdleTime() >= Config().idleTimeExtraReward; }

// ---------------------------------------------------------------- the rewards

std::vector<Item> IdleRewardService::GetIdleReward(int campaignLevel, double idleTime) {
    const IdleRewardCsv row = GetIdleRewardCsv(campaignLevel);
    const float share = static_cast<float>(idleTime / GetIdleTimeMax());
    std::vector<Item> rewards = row.GetMoneyRewards(share);
    std::ranges::copy(RandomItemRewards(row.GetItemRewardNumber(share)), std::back_inserter(rewards));
    return rewards;
}

std::vector<Item> IdleRewardService::GetCurrentIdleReward() {
    if (!IsCanActiveIdleReward()) return {};
    return GetIdleReward(PlayerService::Of<CampaignService>().GetMaxStage(), GetCurrentIdleTime());
}

Item IdleRewardService::GetGoldReward(float idleTime) {
    return GetIdleRewardCsv(PlayerService::Of<CampaignService>().GetMaxStage())
        .GetGoldReward(static_cast<float>(idleTime / GetIdleTimeMax()));
}

// Draws `counts` items of each rarity. Each draw picks a kind first, and gives nothing if that kind has no item of the rarity.
std::vector<Item> IdleRewardService::RandomItemRewards(const std::map<RarityEnum, int>& counts) {
    std::vector<Item> items;
    for (const auto& [rarity, count] : counts)
        for (int i = 0; i < count; ++i) {
            const ResourceType kind = Config().GetRandomResourceType();
            const std::vector<int> ids = Singleton::Of<ItemRandomService>().GetIds(kind, rarity);
            if (!ids.empty()) items.emplace_back(kind, engine::Game::Current().GetRandom().Pick(ids), 1);
        }
    return ItemRandomService::SortItems(items);
}

// ---------------------------------------------------------------- claims

IdleRewardResultCode IdleRewardService::OnClickClaimReward() {
    if (!IsCanActiveIdleReward()) return {.LogicCode = static_cast<int>(LogicCode::IDLE_REWARD_NOT_REACH_MIN_TIME)};
    const double idleTime = GetCurrentIdleTime();
    const bool isExtra = CanHaveExtraRewards();
    IdleRewardResultCode result{.rewards = GetCurrentIdleReward()};
    ResourceService::AddAll(result.rewards, EarnSource::idle_reward, {});
    GetRecord().LastClaimedTime = TimeService::CurrentTime();
    SavePlayerCollection();
    Pub(this, MessageId::idle_reward_obtain);

    if (isExtra) {
        result.rewardExtra = GetIdleReward(PlayerService::Of<CampaignService>().GetCurrentStage(), idleTime * 0.5);
        result.LogicCode = static_cast<int>(LogicCode::IDLE_REWARD_SUCCESS_WITH_EXTRA_REWARDS);
    }
    GetRecord().ExtraRewards = result.rewardExtra;
    return result;
}

IdleRewardResultCode IdleRewardService::OnWatchAdSuccessClaimExtraReward() {
    IdleRewardResultCode result{.rewardExtra = std::exchange(GetRecord().ExtraRewards, {})};
    if (result.rewardExtra.empty()) result.LogicCode = static_cast<int>(LogicCode::IDLE_REWARD_NOT_HAVE_EXTRA_REWARDS_TO_CLAIM);
    else ResourceService::AddAll(result.rewardExtra, EarnSource::idle_reward, {}, ResourceFromType::ads);
    return result;
}
