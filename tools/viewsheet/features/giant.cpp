// Sets up the angry giant's league for pictures: the player is in the silver rank, and about to rise.
#include "economy/money_service.h"
#include "events/giant/event_angry_giant_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "viewsheet/feature_views.h"

namespace {

using Rank = EventAngryGiantService::Rank;

const SampleProgress league([] {
    EventTime time;
    time.EventType = EventType::event_angry_giant;
    time.FirstSeason = TimeService::TodayMidnight() - Duration::FromDays(4);
    time.SeasonDuration = time.Interval = 7 * TimeConstant::SECONDS_OF_ONE_DAY;
    Singleton::Of<ServerAdminLoadService>().EventTimes()[time.EventType] = time;
    auto& service = PlayerService::Of<EventAngryGiantService>();
    service.OnEnterEventCalculate();
    service.CheatSetRankAndLevel(Rank::silver, 14);
    service.CheatReRollBotTrophy();
    service.CheatSetTrophy(700);
    PlayerService::Of<MoneyService>().AddMoney(MoneyType::candy, 2400);
    service.OnShopDailyItemPurchase(2);
});

const ViewArguments reward("modal_event_angry_giant_reward", [] {
    return Args{80, std::vector<ResourceItem>{{MoneyType::candy, BigNumber(UnitType::normal, 36)}}};
});
const ViewArguments over("modal_event_angry_end_season", [] {
    return Args{EventAngryGiant::EventAngryGiantEnterModeMessage{2, Rank::silver, Rank::gold,
        {{MoneyType::gem, BigNumber(UnitType::normal, 160)}, {MoneyType::exp_shard, BigNumber(UnitType::normal, 160)}}}};
});

}  // namespace
