#include "sidemodes/tower/mini_game_service.h"

#include <algorithm>

#include "analytics/analytics.h"
#include "economy/effect_service.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "uikit/notification_service.h"
#include "uikit/unlock_feature_service.h"

using enum MoneyType;

static engine::Random& GetRandom() { return engine::Game::Current().GetRandom(); }

MiniGameService::MiniGameService() : PlayerServiceOf("player_minigame", &PlayerMiniGameCollection::TimeRefresh, NewDayTrigger::OnItsPage) {}

void MiniGameService::Initialize() {
    _data = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<MiniGame::MiniGameConfigData>();
    CreateOrLoadPlayerCollection();
    Listen(MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == mini_game_torch) PushNotification();
    });
    Listen(MessageId::research_buff_learned, [this](const Message& m) {
        if (!m.Is<EffectType>() || m.As<EffectType>() != EffectType::mini_game_key_limit) return;
        if (!IsRegenKey()) {
            GetRecord().LastTimeRegenKey = TimeService::CurrentTime();
            SavePlayerCollection();
        }
        CheckRegisterUpdateTime();
    });
    CheckRegenKey();
    CheckRegisterUpdateTime();
}

void MiniGameService::UpdatePlayerCollection() {
    StopAutoMode();
    _claimedRewards.clear();
    PlayerServiceOf::UpdatePlayerCollection();
    CheckRegenKey();
    CheckRegisterUpdateTime();
}

// ---------------------------------------------------------------- floors

void MiniGameService::FillNewRecord(PlayerMiniGameCollection& record) {
    record.LastTimeRegenKey = TimeService::CurrentTime();
    record.CanPlayTutorial = true;
    GenerateFloor(record, record.Floor);
    MoneyService& money = PlayerService::Of<MoneyService>();
    const BigNumber most(UnitType::normal, GetMaxKey());
    if (money.GetMoney(mini_game_torch) < most) money.SetMoney(mini_game_torch, most);
    SavePlayerCollection();
}

// A floor that cannot be played to its end is laid out anew; how far the player has come stays.
void MiniGameService::MendRecord(PlayerMiniGameCollection& record) {
    record.NewFloor = std::clamp(record.NewFloor, 1, MiniGameConstant::LAST_FLOOR);
    record.ProgressRewardsClaimed = std::clamp(record.ProgressRewardsClaimed, 0, record.NewFloor);
    const auto webs = std::exchange(record.MiniGameWebs, {});
    for (const auto& [key, web] : webs)
        if (web.Index().IsOnBoard()) record.MiniGameWebs[web.Index().ToString()] = web;
    std::erase_if(record.Chest.WebsOwnChest, [](Array2DIndex index) { return !index.IsOnBoard(); });
    if (!CanBePlayed(record)) GenerateFloor(record, record.NewFloor);
}

bool MiniGameService::CanBePlayed(const PlayerMiniGameCollection& record) const {
    const PlayerMiniGameChest& chest = record.Chest;
    const bool isInScript = record.CanPlayTutorial && record.NewFloor <= MiniGameConstant::LEVEL_TUTORIAL;
    int opened = 0;
    for (const auto& [key, web] : record.MiniGameWebs) opened += web.IsOpened;
    // On a scripted floor the chest appears only when the script gets there.
    const bool isChestAhead = isInScript && !chest.IsClaimedRewardChest && record.StepTutorial == opened + 1;
    const bool isKeyWhole =
        chest.ChestCellResults.empty() || chest.ChestCellResults.size() == static_cast<size_t>(MiniGameConstant::MAX_CHEST_UPGRADE);
    return record.MiniGameWebs.size() == static_cast<size_t>(MiniGameConstant::ROW * MiniGameConstant::COLUMN) &&
           (!chest.WebsOwnChest.empty() || isChestAhead) && isKeyWhole && !_data->GetChestRewardByGrade(chest.ChestGrade).empty() &&
           _data->GetRoomConfig(record.RoomType).roomType == record.RoomType;
}

void MiniGameService::GenerateFloor(PlayerMiniGameCollection& record, int floor) {
    if (record.CanPlayTutorial && floor <= MiniGameConstant::LEVEL_TUTORIAL) {
        const MiniGameTutorialFloor& script = _data->GetTutorialFloor(floor);
        return record.LayOutFloor(floor, script.roomType, script.startGrade, {});
    }
    const MiniGameRoomConfig& room = _data->GetNewRandomRoom(floor);
    const std::vector<Array2DIndex> chest = CalculateWebsOwnChest(room.chestSize);
    record.LayOutFloor(floor, room.roomType, room.chestStartGrade, chest);
    std::vector<PlayerMiniGameWeb*> free;
    for (auto& [key, web] : record.MiniGameWebs)
        if (std::ranges::find(chest, web.Index()) == chest.end()) free.push_back(&web);
    for (int i = 0; i < room.maxReward && !free.empty(); ++i) {
        const auto at = free.begin() + GetRandom().Range(0, static_cast<int>(free.size()));
        (*at)->Hide(_data->GetRandomTowerWebReward());
        free.erase(at);
    }
}

std::vector<Array2DIndex> MiniGameService::CalculateWebsOwnChest(int chestSize) {
    const int top = GetRandom().Range(0, MiniGameConstant::ROW - chestSize + 1),
              left = GetRandom().Range(0, MiniGameConstant::COLUMN - chestSize + 1);
    std::vector<Array2DIndex> indexes;
    for (int row = top; row < top + chestSize; ++row)
        for (int col = left; col < left + chestSize; ++col) indexes.push_back({row, col});
    return indexes;
}

bool MiniGameService::UnlockNewRoom() {
    if (!IsClaimedRewardChest()) return false;
    ClaimAllRewardsOpened();  // so that nothing found on this floor is lost
    Analytics::Log("tower", {{"room_type", static_cast<int64_t>(GetCurrentRoomType())}, {"floor", int64_t{GetFloor()}}});
    GenerateFloor(GetRecord(), GetFloor() + 1);
    _claimedRewards.clear();
    SavePlayerCollection();
    Pub(this, MessageId::mini_game_floor_unlocked, GetFloor());
    PushNotification();
    return true;
}

void MiniGameService::SetLevelMiniGame(int level) {
    GetRecord().NewFloor = std::clamp(level, 1, MiniGameConstant::LAST_FLOOR);
    if (!CanBePlayed(GetRecord())) GenerateFloor(GetRecord(), GetFloor());  // the old floor may be a scripted one, without a chest
    SavePlayerCollection();
    Pub(this, MessageId::mini_game_floor_unlocked, GetFloor());
}

void MiniGameService::SetShowTutorial() {
    if (!std::exchange(GetRecord().IsShowTutorial, true)) SavePlayerCollection();
}

// ---------------------------------------------------------------- clearing

bool MiniGameService::IsEnoughMoney(MoneyType tool) { return PlayerService::Of<MoneyService>().IsHaveEnoughMoney(tool, 1); }

std::vector<Array2DIndex> MiniGameService::Reach(MoneyType tool, Array2DIndex from) {
    std::vector<Array2DIndex> indexes;
    const auto add = [&indexes](Array2DIndex index) {
        if (index.IsOnBoard()) indexes.push_back(index);
    };
    if (tool == mini_game_magic_wand) {
        for (int32_t col = 0; col < MiniGameConstant::COLUMN; ++col) add({from.row, col});
        for (int32_t row = 0; row < MiniGameConstant::ROW; ++row)
            if (row != from.row) add({row, from.col});
    } else {
        const int32_t around = tool == mini_game_light_sphere ? 1 : 0;
        for (int32_t row = from.row - around; row <= from.row + around; ++row)
            for (int32_t col = from.col - around; col <= from.col + around; ++col) add({row, col});
    }
    return indexes;
}

bool MiniGameService::CanClear(const std::vector<Array2DIndex>& indexes) {
    return std::ranges::any_of(indexes, [this](Array2DIndex index) { return !IsOpenWeb(index); });
}

ResultCode MiniGameService::Clear(MoneyType tool, Array2DIndex from, std::vector<Array2DIndex>& cleared, bool pubEvent) {
    cleared.clear();
    if (tool == mini_game_torch && IsOpenWeb(from)) return LogicCode::MINI_GAME_WEB_ALREADY_OPENED;
    if (!IsEnoughMoney(tool))
        return tool == mini_game_magic_wand     ? LogicCode::MINI_GAME_NOT_ENOUGH_MAGIC_WAND
               : tool == mini_game_light_sphere ? LogicCode::MINI_GAME_NOT_ENOUGH_LIGHT_SPHERE
                                                : LogicCode::MINI_GAME_NOT_ENOUGH_TORCH;
    if (!GetWeb(from)) return LogicCode::MINI_GAME_WEB_NOT_HAVE;
    cleared = Reach(tool, from);
    std::erase_if(cleared, [this](Array2DIndex index) { return IsOpenWeb(index); });
    if (cleared.empty()) return LogicCode::SUCCESS;
    for (const Array2DIndex index : cleared) {
        PlayerMiniGameWeb& web = *GetRecord().MiniGameWebs.Find(index.ToString());
        if (IsOnScriptedFloor()) ApplyScriptStep(web);
        web.IsOpened = true;
    }
    GetRecord().AddNumberDestroyFog(static_cast<int>(cleared.size()));
    SavePlayerCollection();
    PlayerService::Of<MoneyService>().SubMoney(tool, BigNumber::One(), SpendSource::tower, GetFloorIdForAnalytics());
    if (pubEvent) {
        Pub(this, MessageId::mini_game_destroy_fog, static_cast<int>(cleared.size()));
        CheckRegisterUpdateTime();
    }
    PushNotification();
    return LogicCode::SUCCESS;
}

void MiniGameService::ApplyScriptStep(PlayerMiniGameWeb& web) {
    const int floor = GetFloor(), step = GetRecord().StepTutorial++;
    const ResourceItem reward = _data->GetRewardTutorial(floor, step);
    web.Hide(reward);
    if (web.HasReward || !_data->IsHaveChestAtStep(floor, step)) return;
    const MiniGameTutorialFloor& script = _data->GetTutorialFloor(floor);
    GetRecord().Chest = {
        .IsClaimedRewardChest = false,
        .ChestGrade = script.startGrade,
        .WebsOwnChest = {web.Index()},
        .ChestCellResults = script.chestResult,
    };
}

bool MiniGameService::CanClaimRewards() {
    if (IsUnLockChest() && !IsClaimedRewardChest()) return true;
    for (const auto& [key, web] : GetRecord().MiniGameWebs)
        if (web.CanClaim()) return true;
    return false;
}

std::vector<ResourceItem> MiniGameService::ClaimAllRewardsOpened() {
    std::vector<ResourceItem> found;
    for (auto& [key, web] : GetRecord().MiniGameWebs) {
        if (!web.CanClaim()) continue;
        web.IsClaimedReward = true;
        found.push_back(web.Reward);
    }
    return Grant(found);
}

// ---------------------------------------------------------------- the chest

bool MiniGameService::IsUnLockChest() { return !GetIndexesOwnChest().empty() && !CanClear(GetIndexesOwnChest()); }

RarityEnum MiniGameService::GetChestStartGrade() {
    const auto& chest = GetRecord().Chest;
    return static_cast<RarityEnum>(static_cast<int>(chest.ChestGrade) - static_cast<int>(std::ranges::count(chest.ChestCellResults, true)));
}

// Draws which turns of the key raise the chest's grade, once for each chest. The seed comes from the player, the floor and the chest's
// place: ending the game before the next save does not change the result.
const std::deque<bool>& MiniGameService::GenerateRandomBool() {
    PlayerMiniGameChest& chest = GetRecord().Chest;
    if (!chest.ChestCellResults.empty()) return chest.ChestCellResults;
    uint64_t seed = 0;
    for (const char letter : GetRecord().PlayerId + std::to_string(GetFloor()) + GetIndexesOwnChest().front().ToString())
        seed = seed * 131 + static_cast<unsigned char>(letter);
    engine::Random chance(seed);
    for (int turn = 0; turn < MiniGameConstant::MAX_CHEST_UPGRADE; ++turn) {
        const bool isBetter = chance.Chance(MiniGameConstant::RATE_CHEST_UPGRADE);
        chest.ChestCellResults.push_back(isBetter);
        if (isBetter) chest.ChestGrade = static_cast<RarityEnum>(static_cast<int>(chest.ChestGrade) + 1);
    }
    SavePlayerCollection();
    return chest.ChestCellResults;
}

std::vector<ResourceItem> MiniGameService::ClaimChestReward() {
    if (!IsUnLockChest() || IsClaimedRewardChest()) return {};
    GenerateRandomBool();
    const std::vector<ResourceItem> rewards = _data->GetChestRewardByGrade(GetChestGrade());
    if (rewards.empty()) return {};
    GetRecord().Chest.IsClaimedRewardChest = true;
    return Grant(rewards);
}

// ---------------------------------------------------------------- rewards

std::string MiniGameService::GetFloorIdForAnalytics() { return std::to_string(GetFloor() + static_cast<int>(GetCurrentRoomType()) * 1000); }

// Puts the main currencies and the tools first, then pets by falling id, then all else.
std::vector<ResourceItem> MiniGameService::SortRewards(std::vector<ResourceItem> rewards) {
    const auto place = [](const ResourceItem& reward) {
        static constexpr MoneyType first[] = {ore, exp_shard, gem, mini_game_torch, mini_game_light_sphere, mini_game_magic_wand};
        const auto last = static_cast<int>(std::size(first));
        if (reward.ResourceType == ResourceType::pet) return std::pair(last, -reward.ResourceId);
        const auto found = std::ranges::find(first, static_cast<MoneyType>(reward.ResourceId));
        return std::pair(
            reward.ResourceType == ResourceType::money && found != std::end(first) ? static_cast<int>(found - first) : last + 1, 0);
    };
    std::ranges::stable_sort(rewards, {}, place);
    return rewards;
}

std::vector<ResourceItem> MiniGameService::Grant(const std::vector<ResourceItem>& found) {
    if (found.empty()) return {};
    GetRecord().RewardClaimedCount += static_cast<int>(found.size());
    SavePlayerCollection();
    std::vector<ResourceItem> rewards = ResourceService::CombineResources(ResourceService::GetRewardConverted(found));
    for (ResourceItem& reward : rewards) reward = WithBonus(reward);
    rewards = SortRewards(std::move(rewards));
    ResourceService::AddAll(rewards, EarnSource::tower, GetFloorIdForAnalytics());
    std::ranges::copy(rewards, std::back_inserter(_claimedRewards));
    PushNotification();
    return rewards;
}

ResourceItem MiniGameService::WithBonus(ResourceItem reward) {
    if (reward == ResourceItem(ore, {}))
        reward.ResourceBigNumber = EffectHelper::CalculateEffectValue(
            reward.ResourceBigNumber, EffectSums(PlayerService::Of<EffectService>().GetEffectData(EffectType::ore_obtain_amount)));
    return reward;
}

std::pair<ProgressReward, ProgressReward> MiniGameService::GetMileStone() {
    const int first = std::max(0, _data->CountMilestones(GetFloor()) - 1);
    return {_data->GetMilestone(first), _data->GetMilestone(first + 1)};
}

std::vector<ResourceItem> MiniGameService::ClaimProgressRewards(int floor) {
    if (!CanClaimProgressReward(floor)) return {};
    std::vector<ResourceItem> rewards;
    for (int i = _data->CountMilestones(GetRecord().ProgressRewardsClaimed); i < _data->CountMilestones(floor); ++i)
        rewards.push_back(_data->GetMilestone(i).Reward);
    GetRecord().ProgressRewardsClaimed = floor;
    SavePlayerCollection();
    rewards = ResourceService::CombineResources(ResourceService::GetRewardConverted(rewards));
    ResourceService::AddAll(rewards, EarnSource::tower, std::to_string(floor));
    PushNotification();
    return rewards;
}

bool MiniGameService::GetNotification() {
    if (!Singleton::Of<UnlockFeatureService>().IsUnlocked(FeatureType::mini_game)) return false;
    return IsEnoughMoney(mini_game_torch) || CanClaimRewards() || CanClaimProgressReward(GetMileStone().first.Floor);
}

void MiniGameService::PushNotification() { Singleton::Of<NotificationService>().PushNotification(NotificationType::expedition_tower); }
