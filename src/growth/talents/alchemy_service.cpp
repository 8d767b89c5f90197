#include "growth/talents/alchemy_service.h"

#include "economy/money_service.h"
#include "economy/stat_calculator.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "foundation/time_sync_service.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"
#include "uikit/notification_service.h"

static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }

AlchemyService::AlchemyService() : PlayerServiceOf("player_research", &PlayerResearchCollection::TimeRefreshAd, NewDayTrigger::OnItsPage) {}

void AlchemyService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<ResearchConfigData>();
    CreateOrLoadPlayerCollection();
    _effects = GetEffects();
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
    Listen(MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::ore) PushNotification();
    });
}

void AlchemyService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    _effects = GetEffects();
}

// ---------------------------------------------------------------- reading the state

int AlchemyService::GetLevel(int id) {
    const PlayerResearch* research = GetRecord().ResearchOwned.Find(id);
    return research ? research->Level : 0;
}

BigNumber AlchemyService::GetBalance() { return Money().GetMoney(MoneyType::ore); }

int AlchemyService::GetTotalLevel() {
    int total = 0;
    for (const auto& [id, research] : GetRecord().ResearchOwned) total += research.Level;
    return total;
}

PlayerResearch* AlchemyService::CurrentResearch() {
    for (auto& [id, research] : GetRecord().ResearchOwned)
        if (research.IsUpdate) return &research;
    return nullptr;
}

int AlchemyService::GetLearningId() {
    const PlayerResearch* research = CurrentResearch();
    return research ? research->Id : -1;
}

int AlchemyService::GetLevelUpSeconds(int id) {
    const TalentNode* node = Find(id);
    return node
               ? static_cast<int>(StatCalculator::CalculateAlchemyUpdateTime(static_cast<float>(node->GetLevelUpSeconds(GetLevel(id) + 1))))
               : 0;
}

// The time until the current research is done. Limited to its full duration, as it may have begun while the clock was ahead.
Duration AlchemyService::GetUpdateTimeRemain() {
    PlayerResearch* research = CurrentResearch();
    if (!research) return {};
    const DateTime now = TimeService::CurrentTime();
    const TalentNode* node = Find(research->Id);
    const Duration most = Duration::FromSeconds(node ? node->GetLevelUpSeconds(research->Level + 1) : 0);
    if (research->UpdateTime - now > most && Singleton::Of<TimeSyncService>().IsClockReliable()) research->UpdateTime = now + most;
    return research->UpdateTime - now;
}

// ---------------------------------------------------------------- learning a level

// Whether the present time can be trusted. While the time server is being asked it cannot, as the device's clock may just have been moved.
static bool IsTimeKnown() {
    TimeService::CheckUpdateSyncTimeServer();
    return Singleton::Of<TimeSyncService>().IsClockReliable();
}

ResultCode AlchemyService::Learn(int id) {
    if (!CanLearn(id)) return LogicCode::NOT_ENOUGH_RESOURCES;
    if (!IsTimeKnown()) return LogicCode::FAILED;
    const BigNumber price = GetCost(id);
    const Duration takes = Duration::FromSeconds(GetLevelUpSeconds(id));
    PlayerResearch& research = GetRecord().ResearchOwned[id];
    research.Id = id;
    research.IsUpdate = true;
    research.UpdateTime = TimeService::CurrentTime() + takes;
    Money().SubMoney(MoneyType::ore, price, SpendSource::research_enhance, std::to_string(id));
    SavePlayerCollection();
    PushNotification();
    Pub(this, MessageId::research_buff_start_learn, id);
    return LogicCode::SUCCESS;
}

bool AlchemyService::CheckResearchUpdateSuccess() {
    PlayerResearch* research = CurrentResearch();
    if (!research || !IsTimeKnown() || GetUpdateTimeRemain() > Duration()) return false;
    Finish(*research);
    return true;
}

void AlchemyService::Finish(PlayerResearch& research) {
    research.IsUpdate = false;
    ++research.Level;
    research.UpdateTime = TimeService::CurrentTime();
    GetRecord().LastUpdatedId = research.Id;
    SavePlayerCollection();
    _effects = GetEffects();
    const TalentNode* node = Find(research.Id);
    Pub(this, MessageId::research_buff_learned, node ? node->effectType : EffectType::stat_change);
    PushNotification();
    Track("alchemy_upgrade", research.Id);
}

void AlchemyService::UpdateRealTime(float dt) {
    constexpr float kSecondsBetweenChecks = 2;
    if (_deltaTime < kSecondsBetweenChecks) {
        _deltaTime += dt;
        return;
    }
    _deltaTime = 0;
    CheckResearchUpdateSuccess();
}

int AlchemyService::TakeUnannouncedResearchId() {
    const int id = std::exchange(GetRecord().LastUpdatedId, -1);
    if (id != -1) SavePlayerCollection();
    return id;
}

// ---------------------------------------------------------------- shortening the research

int AlchemyService::GetCostReduceTime() {
    if (!IsBusy()) return 0;
    const auto seconds = static_cast<int>(GetUpdateTimeRemain().TotalSeconds());
    return _config->costPerMinute * std::max(1, (seconds + 59) / 60);
}

bool AlchemyService::CanReduceTimeByGem() { return IsBusy() && Money().IsHaveEnoughMoney(MoneyType::gem, GetCostReduceTime()); }

ResultCode AlchemyService::ReduceTimeByGem() {
    if (IsBusy() && !IsTimeKnown()) return LogicCode::FAILED;
    if (!CanReduceTimeByGem()) return LogicCode::NOT_ENOUGH_RESOURCES;
    PlayerResearch* research = CurrentResearch();
    const BigNumber price(UnitType::normal, GetCostReduceTime());
    Money().SubMoney(MoneyType::gem, price, SpendSource::research_reduce_time, std::to_string(research->Id));
    Finish(*research);
    return LogicCode::SUCCESS;
}

void AlchemyService::RefreshAds() {
    Ads().BeginDay();
    SavePlayerCollection();
}

void AlchemyService::ReduceTimeByAd(std::function<void(bool)> callback) {
    if (!CanWatchAd()) return callback(false);
    const auto watched = [callback = std::move(callback)](bool isWatched) {
        auto& alchemy = PlayerService::Of<AlchemyService>();
        if (isWatched) {
            alchemy.Ads().CountAd();
            if (PlayerResearch* research = alchemy.CurrentResearch())
                research->UpdateTime = research->UpdateTime - Duration::FromSeconds(60 * alchemy._config->minutesReduceByWatchAd);
            alchemy.SavePlayerCollection();
            alchemy.CheckResearchUpdateSuccess();
        }
        callback(isWatched);
    };
    PlayerService::Of<AdsService>().ShowAd(watched, AdPlacementType::research_reduce_time, "");
}

// ---------------------------------------------------------------- the red dot

void AlchemyService::PushNotification() { Singleton::Of<NotificationService>().PushNotification(NotificationType::expedition_alchemy); }

bool AlchemyService::CanShowNotification() {
    return FeatureGate::IsOpen(FeatureType::expedition) && FeatureGate::IsOpen(FeatureType::research) &&
           (CanLearnAny() || (IsBusy() && GetUpdateTimeRemain() <= Duration()));
}
