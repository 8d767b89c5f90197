#include "sidemodes/land/world_land_service.h"

#include <cmath>

#include "analytics/analytics.h"
#include "analytics/tool_tracking_service.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "economy/resource_tracker.h"
#include "foundation/load_resource_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"
#include "uikit/notification_service.h"
#include "uikit/turns.h"

extern const ModalType modal_world_reward_receive;

using namespace WorldLand;

void PlayerWorldLandCollection::OnUnlockNewLand(int landId) {
    if (!Lands.Contains(landId)) Lands[landId].LandId = landId;
}

WorldLandService::WorldLandService() : PlayerServiceOf("player_world_land", &PlayerWorldLandCollection::NewDayTimeRefresh) {}

void WorldLandService::Initialize() {
    _worldLandData = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<WorldLandConfigData>();
    CreateOrLoadPlayerCollection();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
    CalculateAddIdleSoulReward();
}

void WorldLandService::UpdatePlayerCollection() {
    if (const auto counting = std::exchange(GetRecord().WorldQuest.BaseQuest, nullptr)) counting->Dispose();
    PlayerServiceOf::UpdatePlayerCollection();
    GetWorldQuest();
}

void WorldLandService::MendRecord(PlayerWorldLandCollection& record) {
    RekeyById(record.Lands, &PlayerLand::LandId);
    record.WorldLevel = std::max(0, record.WorldLevel);
    record.WorldExp = std::max<int64_t>(0, record.WorldExp);
    for (auto& [id, land] : record.Lands) land.Level = std::clamp(land.Level, 0, WorldLandConstant::LAND_LEVEL_MAX);
    record.OnUnlockNewLand(WorldLandConstant::LAND_ID_UNLOCK_DEFAULT);
}

void WorldLandService::Save() {
    SavePlayerCollection();
    Singleton::Of<NotificationService>().PushNotification(NotificationType::world_land_idle_soul_max);
}

// ---------------------------------------------------------------- lands

// Reports to analytics that the player has unlocked this land or raised its level.
static void TrackingLandUpdate(const PlayerLand& land) {
    ToolTrackingService::TrackEvent("land_upgrade", {land.LandId, land.HeroBinding > 0 ? 1 : 0, land.Level, land.HeroBinding});
}

int WorldLandService::GetNewestLand() {
    int newest = WorldLandConstant::LAND_ID_UNLOCK_DEFAULT;
    for (const auto& [id, land] : GetRecord().Lands) newest = std::max(newest, id);
    return newest;
}

bool WorldLandService::IsHeroEquippedInAnyLand(int heroId) {
    for (const auto& [id, land] : GetRecord().Lands)
        if (land.HeroBinding == heroId) return true;
    return false;
}

BigNumber WorldLandService::GetLandEnhanceCost(int landId) {
    const LandDataCsv* row = _worldLandData->GetLandData(landId);
    const PlayerLand* land = GetPlayerLand(landId);
    return row ? row->GetEnhanceCost(land ? land->Level + 1 : 1) : BigNumber::Zero();
}

ResultCode WorldLandService::OnUnlockLand(int landId) {
    if (!_worldLandData->GetLandData(landId)) return LogicCode::WORLD_LAND_NOT_HAVE_LAND_DATA;
    GetRecord().OnUnlockNewLand(landId);
    Save();
    Pub(this, MessageId::land_unlocked_success, landId);
    TrackingLandUpdate(*GetPlayerLand(landId));
    return LogicCode::SUCCESS;
}

ResultCode WorldLandService::OnEnhanceLand(int landId) {
    PlayerLand* land = GetRecord().Lands.Find(landId);
    if (!land) return LogicCode::WORLD_LAND_LAND_NOT_UNLOCKED_YET;
    if (land->Level >= WorldLandConstant::LAND_LEVEL_MAX) return LogicCode::WORLD_LAND_LAND_REACHED_MAX_LEVEL;
    if (!_worldLandData->GetLandData(landId)) return LogicCode::WORLD_LAND_NOT_HAVE_LAND_DATA;
    auto& money = PlayerService::Of<MoneyService>();
    const BigNumber cost = GetLandEnhanceCost(landId);
    const std::string id = std::to_string(landId);
    if (!money.IsHaveEnoughMoney(MoneyType::soul, cost)) return LogicCode::NOT_ENOUGH_RESOURCES;
    money.SubMoney(MoneyType::soul, cost, SpendSource::none, id);
    ++land->Level;
    Save();
    constexpr int kTold = 5;  // only every fifth level is reported to analytics
    if (land->Level % kTold == 0) FirebaseResourceTracker::LogSpendResource({MoneyType::soul, cost}, SpendSource::land_level_up, id);
    TrackingLandUpdate(*land);
    Pub(this, MessageId::land_enhanced_success, landId);
    return LogicCode::SUCCESS;
}

ResultCode WorldLandService::OnBindingHeroToLand(int heroId, int landId) {
    if (heroId == WorldLandConstant::HERO_BINDING_NONE) return LogicCode::WORLD_LAND_HERO_IS_NOT_SELECTED;
    if (!PlayerService::Of<HeroService>().IsHeroOwned(heroId)) return LogicCode::HERO_NOT_OWNED;
    if (!IsHaveLand(landId)) return LogicCode::WORLD_LAND_LAND_NOT_UNLOCKED_YET;
    for (auto& [id, land] : GetRecord().Lands)
        if (land.HeroBinding == heroId) land.HeroBinding = WorldLandConstant::HERO_BINDING_NONE;
    GetRecord().Lands[landId].HeroBinding = heroId;
    Save();
    Pub(this, MessageId::world_land_binding_hero_success);
    Analytics::Log("land_change", {{"action_type", "equip_hero"}, {"land_id", landId}, {"hero_id", heroId}});
    return LogicCode::SUCCESS;
}

// ---------------------------------------------------------------- how soul gathers

BigNumber WorldLandService::CalculateIdleSoulOfLandPerRound(int landId, int landLevel, int heroId, bool haveBonusAds) {
    const LandDataCsv* land = _worldLandData->GetLandData(landId);
    const WorldLandHeroConfigCsv* hero = _worldLandData->GetHeroConfigData(heroId);
    if (!land || !hero) return BigNumber::Zero();
    const WorldLandAdConfigCsv& buffs = _worldLandData->adConfig;
    float factor = hero->bonusRarity + (land->landClass == hero->heroClass ? hero->bonusSameClass + 1 : 1);
    if (IsBuffPackBought()) factor += buffs.packIdleSoulMultiplier;
    if (haveBonusAds) factor += buffs.idleSoulMultiplier;
    return land->GetIdleSoul(landLevel) * factor;
}

BigNumber WorldLandService::GetMaxStorage(const BigNumber& idleSoulAdd) {
    const BigNumber most = idleSoulAdd * WorldLandConstant::MAX_STORAGE_ROUND;
    return IsBuffPackBought() ? most * _worldLandData->adConfig.packMaxStorageMultiplier : most;
}

bool WorldLandService::IsFull(const PlayerLand& land) {
    return land.HasHero() && land.IdleSoul.IsGreaterThanZero() &&
           land.IdleSoul >= GetMaxStorage(GetCurrentIdleSoulAddOfLand(land.LandId, land.Level, land.HeroBinding));
}

bool WorldLandService::IsHaveAnyLandReachMaxIdleSoul() {
    for (const auto& [id, land] : GetRecord().Lands)
        if (IsFull(land)) return true;
    return false;
}

void WorldLandService::UpdateRealTime(float dt) {
    if (_idleTimer < WorldLandConstant::IDLE_REWARD_TIME_LOOP) return void(_idleTimer += dt);
    CalculateAddIdleSoulReward();
    _idleTimer = 0;
}

// Adds what the lands have gathered since the last call. It is not marked for saving: the next start works it out from the saved time.
void WorldLandService::CalculateAddIdleSoulReward() {
    PlayerWorldLandCollection& record = GetRecord();
    const DateTime now = TimeService::CurrentTime(), last = std::exchange(record.LastTimeUpdateIdleSoul, now);
    const double total = std::max(0.0, (now - last).TotalSeconds()),
                 buffed = std::clamp((GetEndTimeAdBuff() - last).TotalSeconds(), 0.0, total);
    const auto rounds = [](double seconds) { return std::nearbyint(seconds / WorldLandConstant::IDLE_REWARD_TIME_LOOP); };
    std::vector<int32_t> gained;
    for (auto& [id, land] : record.Lands)
        if (land.HasHero() && GatherSoul(land, rounds(buffed), rounds(total - buffed))) gained.push_back(id);
    if (!gained.empty()) Pub(this, MessageId::world_land_update_idle_soul, gained);
    // When the boost of an ad ends, the limit of the lands falls: a land may have become full without gathering anything.
    Singleton::Of<NotificationService>().PushNotification(NotificationType::world_land_idle_soul_max);
}

// Adds the soul that the land has gathered: first that of the rounds during an ad's boost, then that of the others. A round lasts
// IDLE_REWARD_TIME_LOOP seconds. The boost also raises the land's limit: soul above the usual limit is kept. Returns whether the land has
// gained any.
bool WorldLandService::GatherSoul(PlayerLand& land, double buffedRounds, double plainRounds) {
    bool hasGained = false;
    for (const bool haveBonusAds : {true, false}) {
        const BigNumber amount = CalculateIdleSoulOfLandPerRound(land.LandId, land.Level, land.HeroBinding, haveBonusAds),
                        most = GetMaxStorage(amount);
        if (land.IdleSoul >= most) break;
        const BigNumber gain = amount * (haveBonusAds ? buffedRounds : plainRounds);
        if (!gain.IsGreaterThanZero()) continue;
        hasGained = true;
        land.IdleSoul = std::min(land.IdleSoul + gain, most);
    }
    return hasGained;
}

// ---------------------------------------------------------------- claims

// Converts without rounding. Numbers above 9.2e18, about the most that 64 bits hold, become 9.2e18.
static int64_t ToWholeNumber(const BigNumber& number) {
    constexpr double kMost = 9.2e18;
    if (number.GetValueInDouble() >= kMost) return static_cast<int64_t>(kMost);
    int64_t whole = 0;
    for (int unit = static_cast<int>(number.GetBiggestUnit().unitType); unit >= 0; --unit)
        whole = whole * 1000 + static_cast<int64_t>(number.GetUnit(static_cast<UnitType>(unit)));
    return whole;
}

void WorldLandService::GiveSoul(const BigNumber& soul, const std::string& sourceId) {
    ResourceService::AddMoney(MoneyType::soul, soul, EarnSource::idle_land, sourceId);
    const int64_t exp = ToWholeNumber(soul) / WorldLandConstant::SOUL_CONVERT_MULTIPLIER;
    const std::vector<ResourceItem> levels = OnReceiveWorldExp(exp);
    Save();
    Turns::Wait(ViewQueueTurn::Reward, modal_world_reward_receive, {WorldLandRewardMessage{{MoneyType::soul, soul}, exp}});
    if (levels.empty()) return;
    Turns::Wait(ViewQueueTurn::Reward, [levels]() -> Task<> {
        UIService::ShowRewards(levels);
        return {};
    });
}

ResultCode WorldLandService::OnClaimIdleRewardOneLand(int landId) {
    PlayerLand* land = GetRecord().Lands.Find(landId);
    if (!land) return LogicCode::WORLD_LAND_LAND_NOT_UNLOCKED_YET;
    if (!land->IdleSoul.IsGreaterThanZero()) return LogicCode::WORLD_LAND_NOT_HAVE_SOUL_TO_COLLECT;
    GiveSoul(std::exchange(land->IdleSoul, {}), std::to_string(landId));
    Pub(this, MessageId::land_idle_reward_claimed, landId);
    return LogicCode::SUCCESS;
}

BigNumber WorldLandService::GetAllIdleSoul() {
    BigNumber sum;
    for (const auto& [id, land] : GetRecord().Lands) sum = sum + land.IdleSoul;
    return sum;
}

ResultCode WorldLandService::OnClaimIdleRewardAll() {
    const BigNumber sum = GetAllIdleSoul();
    if (!sum.IsGreaterThanZero()) return LogicCode::WORLD_LAND_NOT_HAVE_SOUL_TO_COLLECT;
    for (auto& [id, land] : GetRecord().Lands) land.IdleSoul = {};
    GiveSoul(sum, "-1");
    Pub(this, MessageId::all_land_idle_reward_claimed);
    return LogicCode::SUCCESS;
}

// ---------------------------------------------------------------- the world

std::pair<int64_t, int64_t> WorldLandService::GetWorldExpByWorldMaxExp() {
    const WorldLevelDataCsv* next = _worldLandData->GetWorldLevelData(GetWorldLevel() + 1);
    return {GetRecord().WorldExp, next ? next->expRequire : GetRecord().WorldExp};
}

std::vector<ResourceItem> WorldLandService::OnReceiveWorldExp(int64_t worldExpAdd) {
    if (IsWorldInMaxLevel()) return {};
    PlayerWorldLandCollection& record = GetRecord();
    std::vector<ResourceItem> rewards;
    record.WorldExp = worldExpAdd > INT64_MAX - record.WorldExp ? INT64_MAX : record.WorldExp + worldExpAdd;
    for (const WorldLevelDataCsv* next;
         (next = _worldLandData->GetWorldLevelData(record.WorldLevel + 1)) && record.WorldExp >= next->expRequire; ++record.WorldLevel) {
        record.WorldExp -= next->expRequire;
        rewards.push_back(next->reward.ToResourceItem());
    }
    Save();
    Pub(this, MessageId::world_exp_received);
    rewards = ResourceService::GetRewardConverted(rewards);
    if (!rewards.empty()) ResourceService::AddAll(rewards, EarnSource::world_level_up, std::to_string(record.WorldLevel));
    return rewards;
}

const PlayerQuestBase& WorldLandService::GetWorldQuest() {
    PlayerQuestBase& quest = GetRecord().WorldQuest;
    if (quest.QuestId < 1) quest.InitData(1, 0, QuestState::doing);
    const WorldQuestCsv* row = quest.BaseQuest ? nullptr : _worldLandData->GetWorldQuestData(quest.QuestId);
    if (row) BaseQuest::Begin(quest, row->questData, MessageId::on_world_quest_update);
    return quest;
}

ResultCode WorldLandService::ClaimWorldQuest() {
    const PlayerQuestBase& quest = GetWorldQuest();
    if (!quest.BaseQuest || quest.QuestProgress < quest.BaseQuest->Data().requireNumber) return LogicCode::WORLD_LAND_QUEST_IS_NOT_FINISH;
    const int claimed = quest.QuestId;
    const std::vector<ResourceItem> rewards =
        ResourceService::GetRewardConverted({_worldLandData->GetWorldQuestData(claimed)->reward.ToResourceItem()});
    GetRecord().WorldQuest.InitData(claimed + 1, 0, QuestState::doing);
    ResourceService::AddAll(rewards, EarnSource::land_quest, std::to_string(claimed));
    Save();
    UIService::ShowRewards(rewards);
    return LogicCode::SUCCESS;
}

// ---------------------------------------------------------------- boosts for all lands

// When the boost of the ads ends. If the saved end is later than ads can reach, the clock was ahead once, or is behind now. The end then
// stays saved, but the boost lasts only as long as ads can make it, counted from the moment at which this was noticed.
DateTime WorldLandService::GetEndTimeAdBuff() {
    PlayerWorldLandCollection& record = GetRecord();
    const WorldLandAdConfigCsv& buffs = _worldLandData->adConfig;
    const DateTime now = TimeService::CurrentTime();
    const Duration most = Duration::FromSeconds(buffs.timePerAd * static_cast<float>(buffs.maxPerDay));
    if (record.AdBuffEndTime <= now + most) {
        record.AdBuffFoundAhead = {};
        return record.AdBuffEndTime;
    }
    if (!record.AdBuffFoundAhead.IsSet()) record.AdBuffFoundAhead = now;
    return std::min(record.AdBuffFoundAhead, now) + most;
}

bool WorldLandService::CanWatchAd() {
    return (GetEndTimeAdBuff() - TimeService::CurrentTime()).TotalSeconds() <= 2.0 * _worldLandData->adConfig.timePerAd;
}

ResultCode WorldLandService::OnWatchAdGetBuff() {
    PlayerWorldLandCollection& record = GetRecord();
    record.AdBuffEndTime =
        std::max(GetEndTimeAdBuff(), TimeService::CurrentTime()) + Duration::FromSeconds(_worldLandData->adConfig.timePerAd);
    ++record.WatchedAdNumber;
    Save();
    return LogicCode::SUCCESS;
}

void WorldLandService::OnPurchasePackBuff() {
    GetRecord().PackBuffBought = true;
    Save();
}

// ---------------------------------------------------------------- for developers

void WorldLandService::CheatUnlockAllLand() {
    for (const auto& [id, row] : _worldLandData->landDataMap) {
        GetRecord().OnUnlockNewLand(id);
        GetRecord().Lands[id].Level = WorldLandConstant::LAND_LEVEL_MAX;
    }
    Save();
}

void WorldLandService::CheatWorldExp(int64_t expAdd) {
    if (const auto rewards = OnReceiveWorldExp(expAdd); !rewards.empty()) UIService::ShowRewards(rewards);
}
