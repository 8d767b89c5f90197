#include "events/fruit/event_summon_service.h"

#include <algorithm>

#include "economy/resource_service.h"

static bool Has(const std::vector<int32_t>& list, int id) { return std::ranges::find(list, id) != list.end(); }

// ---------------------------------------------------------------- the table and the record

void FruitConfigData::Convert() {
    FillMap(summonLevelRequired, levels, &SummonLevelRequired::level);
    FillMap(fruitRewardDataCsv, fruits, &FruitRewardDataCsv::id);
    maxNumberFruit = static_cast<int>(summonLevelRequired.size());
    for (const WealthyBarDataCsv& row : wealthyBar)
        maxSummonRequiredBonusReward = std::max(maxSummonRequiredBonusReward, row.summonRequired);
}

int FruitConfigData::NumberSummonRequired(int currentNumberGetFruit) const {
    const SummonLevelRequired* row = summonLevelRequired.Find(currentNumberGetFruit + 1);
    return row ? row->summonRequired : 0;
}

const WealthyBarDataCsv* FruitConfigData::FindBonus(int summonRequired) const {
    const auto found = std::ranges::find(wealthyBar, summonRequired, &WealthyBarDataCsv::summonRequired);
    return found == wealthyBar.end() ? nullptr : &*found;
}

void PlayerEventSummonCollection::OnNewDay() {
    TimeRefresh = TimeService::TodayMidnight();
    NumberSummonInDay = 0;
    FruitClaimIds.clear();
    SlotFruitClaimIds.clear();
    FirstShowEvent = false;
}

void PlayerEventSummonCollection::OnNewSeason(DateTime start) {
    SeasonStartTime = start;
    NumberSummonInDay = TotalSummon = 0;
    FruitClaimIds.clear();
    SlotFruitClaimIds.clear();
    BonusRewards.clear();
}

// ---------------------------------------------------------------- pulls

// Counts the pulls of a summons. Nothing is counted between two seasons.
void FruitEventService::OnSummon(int pulls) {
    if (!IsOpen()) return;
    PlayerEventSummonCollection& record = UpToDateRecord();
    record.NumberSummonInDay += pulls;
    record.TotalSummon += pulls;
    SavePlayerCollection();
    PushNotification();
}

// ---------------------------------------------------------------- fruits

PickFruitStage FruitEventService::StageOf(const PlayerEventSummonCollection& record) const {
    const int picked = static_cast<int>(record.FruitClaimIds.size());
    if (picked >= Config().maxNumberFruit) return PickFruitStage::PickAll;
    return record.NumberSummonInDay < Config().NumberSummonRequired(picked) ? PickFruitStage::NotEnoughSummon : PickFruitStage::CanPick;
}

PickFruitStage FruitEventService::CanGetFruit() { return StageOf(UpToDateRecord()); }
bool FruitEventService::IsClaimedSlotFruit(int slotId) { return Has(UpToDateRecord().SlotFruitClaimIds, slotId); }

void FruitEventService::FirstShowEvent() {
    if (std::exchange(UpToDateRecord().FirstShowEvent, true)) return;
    SavePlayerCollection();
    PushNotification();
}

const FruitRewardDataCsv* FruitEventService::GetRandomReward(const std::vector<int32_t>& fruitClaimedIds) const {
    std::vector<float> weights;
    for (const FruitRewardRate& fruit : Config().rates) weights.push_back(Has(fruitClaimedIds, fruit.fruitId) ? 0 : fruit.rate);
    const int drawn = engine::Game::Current().GetRandom().PickByWeight(weights);
    return drawn < 0 ? nullptr : Config().fruitRewardDataCsv.Find(Config().rates[static_cast<size_t>(drawn)].fruitId);
}

void FruitEventService::GiveRewards(const std::vector<ResourceItem>& rewards, int id) {
    ResourceService::AddAll(rewards, _source, std::to_string(id));
    SavePlayerCollection();
    PushNotification();
}

std::vector<ResourceItem> FruitEventService::ExchangeSummonToFruit(int slotId) {
    PlayerEventSummonCollection& record = UpToDateRecord();
    if (StageOf(record) != PickFruitStage::CanPick || Has(record.SlotFruitClaimIds, slotId)) return {};
    const FruitRewardDataCsv* fruit = GetRandomReward(record.FruitClaimIds);
    if (!fruit) {
        LogHelper::LogErrorFormat("[EVENT] {0}: no fruit is left to draw", {engine::EnumName(GetEventType())});
        return {};
    }
    const auto rewards = ResourceService::GetRewardConverted(fruit->GetRewards());
    record.SlotFruitClaimIds.push_back(slotId);
    record.FruitClaimIds.push_back(fruit->id);
    GiveRewards(rewards, fruit->id);
    return rewards;
}

// ---------------------------------------------------------------- the bar

bool FruitEventService::IsClaimedBonusReward(int summonRequired) { return Has(UpToDateRecord().BonusRewards, summonRequired); }
bool FruitEventService::CanClaimBonusReward(int summonRequired) {
    return !IsClaimedBonusReward(summonRequired) && TotalSummon() >= summonRequired;
}

std::vector<ResourceItem> FruitEventService::ClaimBonusReward(int summonRequired) {
    const WealthyBarDataCsv* row = Config().FindBonus(summonRequired);
    if (!row || !CanClaimBonusReward(summonRequired)) return {};
    const auto rewards = ResourceService::GetRewardConverted(row->GetRewards());
    UpToDateRecord().BonusRewards.push_back(summonRequired);
    GiveRewards(rewards, summonRequired);
    return rewards;
}

// Always shows the red dot if the record is from an earlier day or season: then the player has not opened the page today.
ShowNotificationType FruitEventService::GetNotificationType() {
    const PlayerEventSummonCollection& record = GetRecord();
    if (!IsOfThisSeason() || IsOnNewDay() || !record.FirstShowEvent || StageOf(record) == PickFruitStage::CanPick)
        return ShowNotificationType::dot;
    return Dot(std::ranges::any_of(Config().wealthyBar, [&](const WealthyBarDataCsv& row) {
        return record.TotalSummon >= row.summonRequired && !Has(record.BonusRewards, row.summonRequired);
    }));
}

EventSummonService::EventSummonService() : FruitEventService(EventType::event_summon, "player_event_summon", EarnSource::event_summon) {}
EventNewYearService::EventNewYearService()
    : FruitEventService(EventType::event_new_year, "player_event_new_year", EarnSource::event_new_year) {}
EventLunarNewYearService::EventLunarNewYearService()
    : FruitEventService(EventType::event_lunar_new_year, "player_event_lunar_new_year", EarnSource::event_lunar_new_year) {}
