#pragma once
// The fruit events: summoning gear, skills or pets opens some fruits a day, each with a different reward, and fills a bar with chests until
// the season ends. Three events share these rules: the jugglers, and the New Year of the sun and of the moon.
#include "analytics/sources.h"
#include "economy/gacha_type.h"
#include "events/fruit/fruit_config_data.h"
#include "events/scheduled_event.h"

ENUM(PickFruitStage, CanPick, PickAll, NotEnoughSummon)

struct PlayerEventSummonCollection : BasePlayerComponent {
    DateTime TimeRefresh = TimeService::TodayMidnight();  // the day to which the counts of today belong
    DateTime SeasonStartTime;
    int32_t NumberSummonInDay = 0, TotalSummon = 0;
    std::vector<int32_t> FruitClaimIds, SlotFruitClaimIds;  // ids of the rewards drawn today, and of the fruits in which they were
    std::vector<int32_t> BonusRewards;                      // the claimed chests, each as the number of pulls that opens it
    bool FirstShowEvent = false;                            // whether the page has been opened today
    PastSeasons Past;

    void OnNewDay();
    void OnNewSeason(DateTime start);
    DESCRIBE(PlayerEventSummonCollection, (TimeRefresh, Key("time_refresh")), (SeasonStartTime, Key("season_start_time")),
        (NumberSummonInDay, Key("number_summon_in_day")), (TotalSummon, Key("total_summon")), (FruitClaimIds, Key("fruit_claim_id")),
        (SlotFruitClaimIds, Key("slot_fruit_claim_id")), (BonusRewards, Key("bonus_rewards")), (FirstShowEvent, Key("first_show_event")),
        (Past, Key("left_seasons")))
};

class FruitEventService : public ScheduledEvent<PlayerEventSummonCollection, FruitConfigData> {
public:
    static FruitEventService& Of(EventType type) { return static_cast<FruitEventService&>(EventService::Find(type)->service()); }
    ShowNotificationType GetNotificationType() override;

    PickFruitStage CanGetFruit();                     // whether the player can pick a fruit now or, if not, why
    void CheatSummon(int pulls) { OnSummon(pulls); }  // counts so many pulls for the event, but summons nothing
    int NumberSummonInDay() { return UpToDateRecord().NumberSummonInDay; }
    int TotalSummon() { return UpToDateRecord().TotalSummon; }  // the pulls of this season
    // How many summons the player has to make today for the next fruit; 0 when none is left.
    int NumberSummonRequired() { return Config().NumberSummonRequired(static_cast<int>(UpToDateRecord().FruitClaimIds.size())); }
    const std::vector<SummonLevelRequired>& Slots() const { return Config().levels; }  // one row for each fruit on the page
    bool IsClaimedSlotFruit(int slotId);                                               // whether the player has picked this fruit today
    void FirstShowEvent();                                                             // notes that the player has opened the page today
    // Picks a fruit and returns its rewards. Returns nothing when the fruit cannot be picked.
    std::vector<ResourceItem> ExchangeSummonToFruit(int slotId);

    const std::vector<WealthyBarDataCsv>& GetBonusRewardConfig() const { return Config().wealthyBar; }  // the chests on the bar
    // The number of pulls that opens the last chest on the season's progress bar.
    int MaxSummonRequiredBonusReward() const { return Config().maxSummonRequiredBonusReward; }
    bool CanClaimBonusReward(int summonRequired);  // summonRequired: names the chest by the number of pulls that opens it
    bool IsClaimedBonusReward(int summonRequired);
    std::vector<ResourceItem> ClaimBonusReward(int summonRequired);  // returns nothing when the chest cannot be claimed

protected:
    FruitEventService(EventType type, const char* collection, EarnSource source) : ScheduledEvent(type, collection), _source(source) {}
    template <class Table>
    void SetUp() {
        ScheduledEvent::SetUp<Table>();
        Listen(MessageId::on_gacha_success, [this](const Message& m) { OnSummon(m.As<GachaMessage>().numberOfGacha); });
    }

private:
    void MendRecord(PlayerEventSummonCollection& record) override { Mend(record.NumberSummonInDay), Mend(record.TotalSummon); }
    void OnSummon(int pulls);  // adds the pulls to those of today and of the season
    // Draws one of the rewards that are not in fruitClaimedIds; null when none is left.
    const FruitRewardDataCsv* GetRandomReward(const std::vector<int32_t>& fruitClaimedIds) const;
    PickFruitStage StageOf(const PlayerEventSummonCollection& record) const;
    // id: the fruit, or the number of summons, that brought the rewards; it is sent to analytics.
    void GiveRewards(const std::vector<ResourceItem>& rewards, int id);
    EarnSource _source;  // what analytics names as the origin of this event's rewards
};

class EventSummonService final : public FruitEventService {
public:
    EventSummonService();
    void Initialize() override { SetUp<EventSummon::Model::DataCsv::EventSummonConfigData>(); }
};

class EventNewYearService final : public FruitEventService {
public:
    EventNewYearService();
    void Initialize() override { SetUp<EventNewYear::Model::EventNewYearConfigData>(); }
};

class EventLunarNewYearService final : public FruitEventService {
public:
    EventLunarNewYearService();
    void Initialize() override { SetUp<EventLunarNewYear::EventLunarNewYearConfigData>(); }
};
