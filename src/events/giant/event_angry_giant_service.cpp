#include "events/giant/event_angry_giant_service.h"

#include <algorithm>

#include "battle/manager_mode_base.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/utility_game.h"
#include "playerdata/player_auth_service.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"

extern const ModalType modal_event_angry_end_season, modal_event_angry_giant, modal_event_angry_giant_reward;

using namespace EventAngryGiant;
using Constant = EventAngryGiantConstant;

static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
static BigNumber ToBigNumber(int amount) { return {UnitType::normal, amount}; }

EventAngryGiantService::EventAngryGiantService()
    : PlayerServiceOf("player_event_angry_giant", &EventAngryGiant::PlayerEventAngryGiantCollection::TimeRefresh) {}

void EventAngryGiantService::Initialize() {
    _data = Singleton::Of<LoadResourceService>().LoadCsv<EventAngryGiantConfigData>();
    CreateOrLoadPlayerCollection();
    Listen(MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::event_angry_giant_key) PushNotification();
    });
    Listen(MessageId::unlock_feature_has_new_unlocked, [this](const Message&) { PushNotification(); });
}

const EventAngryGiantConfigData& EventAngryGiantService::Data() const {
    static const EventAngryGiantConfigData none{};
    return _data ? *_data : none;
}

void EventAngryGiantService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    _lastSeasonResult.reset();  // belonged to the record that was replaced
}

void EventAngryGiantService::MendRecord(PlayerEventAngryGiantCollection& record) {
    constexpr int kMost = 1'000'000;  // the limit of each saved count: more than anybody can reach, and far from an overflow
    record.Rank = std::clamp(record.Rank, Rank::tin, Rank::diamond);
    record.Level = std::clamp(record.Level, Constant::DEFAULT_LEVEL, kMost);
    for (int32_t* count :
        {&record.Trophy, &record.WatchAdNumber, &record.GemChangeKeyNumber, &record.ShopRefreshItemNumber, &record.ShopRefreshItemNumberAd})
        *count = std::clamp(*count, 0, kMost);
}

// ---------------------------------------------------------------- entering

ShowNotificationType EventAngryGiantService::GetNotificationType() {
    if (!FeatureGate::IsOpen(FeatureType::event_angry_giant)) return ShowNotificationType::none;
    return CountKeys() > 0 ? ShowNotificationType::dot : CanWatchAdToGetKey() ? ShowNotificationType::ad : ShowNotificationType::none;
}

ResultCode EventAngryGiantService::OnEnterEventCalculate() {
    if (!UtilityGame::CheckInternetConnection()) return LogicCode::NEED_CONNECT_INTERNET;
    const auto time = EventService::GetEventTime(GetEventType());
    if (!time) return LogicCode::EVENT_TIMES_NOT_HAVE_DATA;
    if (!time->IsActive || !_data) return LogicCode::EVENT_NOT_ACTIVE;
    const DateTime now = TimeService::CurrentTime();
    if (now < time->FirstSeason) return LogicCode::EVENT_NOT_OPENED_YET;

    if (ManagerModeBase::instance && ManagerModeBase::instance->gameplayMode == GameplayMode::event_angry_giant)
        return LogicCode::SUCCESS;  // no season is closed during a fight, which still counts for it

    PlayerEventAngryGiantCollection& record = GetRecord();
    if (record.Season > now) LeaveFutureSeason();
    if (!record.IsHaveBots()) return BeginSeason(Constant::DEFAULT_RANK), LogicCode::SUCCESS;
    if (record.Season < time->FirstSeason) {  // the operators have restarted the event
        const std::vector<ResourceItem> rewards = GiveRankPositionReward(record.GetPlayerRankPosition());
        BeginSeason(Constant::DEFAULT_RANK);
        UIService::ShowRewards(rewards);
        return LogicCode::SUCCESS;
    }
    const int64_t endedSeasonCount = CountSeasonsSinceRecord();
    return endedSeasonCount > 0 ? CloseSeason(endedSeasonCount) : LogicCode::SUCCESS;
}

int64_t EventAngryGiantService::CountSeasonsSinceRecord() {
    const auto time = EventService::GetEventTime(GetEventType());
    return time ? SeasonHelper::GetSeasonNumber(time->FirstSeason, time->SeasonDuration, TimeService::CurrentTime()) -
                      GetRecord().GetSavedSeason(*time)
                : 0;
}

bool EventAngryGiantService::Enter(ModalType page) {
    const ResultCode result = OnEnterEventCalculate();
    if (!result.IsSuccess() && result != LogicCode::EVENT_ANGRY_GIANT_SEASON_ENDED) {
        UIService::ShowLogicCodePopup(result.LogicCode);
        return false;
    }
    const bool isResult = _lastSeasonResult.has_value();
    OpenPage(page);
    return !isResult;
}

void EventAngryGiantService::OpenPage(ModalType page, bool playAnimation) {
    if (_lastSeasonResult) UIService::OpenModal(modal_event_angry_end_season, {*_lastSeasonResult}, {.closeWhenClickOnBackDrop = false});
    else UIService::OpenModal(page, {}, {.playAnimation = playAnimation});
}

void EventAngryGiantService::ShowPage() {
    OnEnterEventCalculate();
    OpenPage(modal_event_angry_giant, false);
}

// ---------------------------------------------------------------- seasons

// Leaves a season that a clock ahead of time has begun in the future, and goes on with the one before it.
void EventAngryGiantService::LeaveFutureSeason() {
    PlayerEventAngryGiantCollection& record = GetRecord();
    const DateTime now = TimeService::CurrentTime();
    const bool hasPack = record.IsPurchaseSpecialPack;
    if (PastSeasons::Restore(record, &PlayerEventAngryGiantCollection::Past,
            [now](const engine::Value& season) { return season["season"].AsTime() <= now; })) {
        MendRecord(record);
        record.IsPurchaseSpecialPack |= hasPack;
    } else {
        record.Season = now;
    }
    SavePlayerCollection();
}

std::vector<ResourceItem> EventAngryGiantService::GiveRankPositionReward(int place) {
    if (std::exchange(GetRecord().IsPlaceRewardGiven, true)) return {};
    const auto rewards = ResourceService::GetRewardConverted(GetRankPositionDataForBot(place).GetRewards());
    ResourceService::AddAll(rewards, EarnSource::angry_giant_event, "rank_reward");
    return rewards;
}

void EventAngryGiantService::BeginSeason(Rank rank) {
    if (GetRecord().IsHaveBots()) GetRecord().Past.Keep(GetRecord());
    GetRecord().OnNewSeason(rank);
    CreateAndCalculateBotTrophyInNewSeason();
    CreateAndCalculateShopDailyReward();
    SavePlayerCollection();
    PushNotification();
}

// Ends the season of the record and begins the present one. The player gets the reward for his place. Each season that he has missed since then
// costs him a rank.
ResultCode EventAngryGiantService::CloseSeason(int64_t endedSeasonCount) {
    const PlayerEventAngryGiantCollection& record = GetRecord();
    EventAngryGiantEnterModeMessage result{.rankNumber = record.GetPlayerRankPosition(), .oldRank = record.Rank};
    const EventAngryGiantPromotion promotion = GetRankPositionDataForBot(result.rankNumber).promotion;
    result.rewards = GiveRankPositionReward(result.rankNumber);
    const int step = promotion == EventAngryGiantPromotion::promote ? 1 : promotion == EventAngryGiantPromotion::demote ? -1 : 0;
    const int reached = std::clamp(static_cast<int>(record.Rank) + step, static_cast<int>(Rank::tin), static_cast<int>(Rank::diamond));
    result.newRank = static_cast<Rank>(std::max<int64_t>(static_cast<int>(Rank::tin), reached - (endedSeasonCount - 1)));
    BeginSeason(result.newRank);
    _lastSeasonResult = std::move(result);
    return LogicCode::EVENT_ANGRY_GIANT_SEASON_ENDED;
}

// Makes up the season's rivals, with random names and trophies. They win half of their fights on average.
void EventAngryGiantService::CreateAndCalculateBotTrophyInNewSeason() {
    engine::Random& chance = engine::Game::Current().GetRandom();
    const auto time = EventService::GetEventTime(GetEventType());
    const int days = time ? time->GetSeasonDurationByDays() : 0;
    const AngryGiantRankPlayerCsv& fights = Data().GetAngryGiantRankBot(GetRank());
    std::vector<std::string> names = Data().botNames;
    std::erase(names, PlayerService::Of<PlayerAuthService>().GetPlayerName());

    std::vector<PlayerEventAngryGiantBot>& bots = GetRecord().BotPlayers;
    bots.clear();
    for (const int fightsADay : {fights.easyPlayerPlayTime, fights.normalPlayerPlayTime, fights.hardPlayerPlayTime})
        for (int i = 0; i < Constant::BOT_NUMBER_PER_TYPE; ++i) {
            int wins = 0;
            for (int fight = 0; fight < fightsADay * days; ++fight) wins += chance.Range(0, 2);
            PlayerEventAngryGiantBot& bot = bots.emplace_back();
            bot.TotalTrophy = Data().GetBotTotalTrophyOfRank(GetRank(), wins, fightsADay * days - wins);
            if (names.empty()) {
                bot.BotName = fmt::format("Player_{}", TimeService::CurrentTime().UnixSeconds() + chance.Range(1, 1'000'000'000));
                continue;
            }
            const auto name = names.begin() + chance.Range(0, static_cast<int>(names.size()));
            bot.BotName = std::move(*name);
            names.erase(name);
        }
}

std::vector<PlayerEventAngryGiantBot> EventAngryGiantService::GetRankingPlayers() {
    const auto time = EventService::GetEventTime(GetEventType());
    return GetRecord().GetAllPlayerRanking(time ? time->GetCurrentDayInCurrentSeason() : 0, time ? time->GetSeasonDurationByDays() : 0);
}

Duration EventAngryGiantService::GetRemainTimeToEndSeason() const {
    const auto time = EventService::GetEventTime(GetEventType());
    return time ? time->GetRemainTimeInCurrentSeasonAngryGiant() : Duration();
}

// ---------------------------------------------------------------- keys

int EventAngryGiantService::CountKeys() { return Money().GetMoney(MoneyType::event_angry_giant_key).GetValueInInteger(); }

// Raises the keys to the daily number. A player who has more keeps them.
void EventAngryGiantService::FillUpKeys() {
    if (CountKeys() < GetMaxKeyReset()) Money().SetMoney(MoneyType::event_angry_giant_key, ToBigNumber(GetMaxKeyReset()));
}

void EventAngryGiantService::OnNewDay() {
    GetRecord().OnNewDayRefresh();
    CreateAndCalculateShopDailyReward();
    FillUpKeys();
    PushNotification();
}

// Gives a key for a watched ad, also if the network has been lost meanwhile.
ResultCode EventAngryGiantService::OnWatchAdToGetKey() {
    if (!CanWatchAdToGetKey()) return LogicCode::EVENT_ANGRY_GIANT_WATCH_AD_ALREADY_MAX;
    KeyAds().CountAd();
    SavePlayerCollection();
    ResourceService::AddMoney(
        MoneyType::event_angry_giant_key, BigNumber::One(), EarnSource::angry_giant_event, "watch_ad", ResourceFromType::ads);
    return LogicCode::SUCCESS;
}

int EventAngryGiantService::GetGemNeedToChangeKey() {
    return Constant::GEM_BASE_TO_GET_KEY + Constant::GEM_NEED_PER_USE_KEY * GetRecord().GemChangeKeyNumber;
}

ResultCode EventAngryGiantService::OnUseGemToGetKey() {
    const int price = GetGemNeedToChangeKey();
    if (!UtilityGame::CheckInternetConnection()) return LogicCode::NEED_CONNECT_INTERNET;
    if (!Money().IsHaveEnoughMoney(MoneyType::gem, price)) return LogicCode::NOT_ENOUGH_RESOURCES;
    ++GetRecord().GemChangeKeyNumber;
    SavePlayerCollection();
    Money().SubMoney(MoneyType::gem, ToBigNumber(price), SpendSource::angry_giant_event_get_key);
    ResourceService::AddMoney(
        MoneyType::event_angry_giant_key, BigNumber::One(), EarnSource::angry_giant_event, engine::Format("{0:N0}", {price}));
    return LogicCode::SUCCESS;
}

// ---------------------------------------------------------------- fights

ResultCode EventAngryGiantService::EnterBattleByKey() {
    const ResultCode result = OnEnterEventCalculate();
    if (!result.IsSuccess()) return result;
    return CountKeys() > 0 ? LogicCode::SUCCESS : LogicCode::NOT_ENOUGH_RESOURCES;
}

// What the next fight pays. A defeat pays as much as the level below.
EventAngryGiantService::FightReward EventAngryGiantService::GetFightReward(bool isWon) {
    const AngryGiantBattleRewardLevelCsv& row = Data().GetBattleRewardLevelData(
        GetRank(), isWon ? GetBattleLevel() : std::max(GetBattleLevel() - 1, Constant::REWARD_LOWEST_LEVEL));
    FightReward pay{row.trophyReward, row.GetRewards()};
    if (IsPurchaseSpecialPack())
        for (ResourceItem& item : pay.rewards)
            if (item == ResourceItem(MoneyType::candy, {}))
                item.ResourceBigNumber = item.ResourceBigNumber * Data().specialPackBonus.bonusCandyBattle;
    return pay;
}

// Takes the key for a fight and gives out its rewards. The season in which the fight began is closed only after that, by ShowPage.
void EventAngryGiantService::SettleFight(bool isWon) {
    const FightReward pay = GetFightReward(isWon);
    const std::vector<ResourceItem> rewards = ResourceService::GetRewardConverted(pay.rewards);
    Money().SubMoney(MoneyType::event_angry_giant_key, BigNumber::One(), SpendSource::angry_giant_battle);
    ResourceService::AddAll(rewards, EarnSource::angry_giant_event, isWon ? "battle_win" : "battle_lose");
    GetRecord().Trophy += pay.trophies;
    GetRecord().Level += isWon;
    SavePlayerCollection();
    ShowPage();
    // The rewards open over the league's page, before any tutorial.
    Turns::Wait(ViewQueueTurn::Reward, modal_event_angry_giant_reward, {pay.trophies, rewards});
}

// ---------------------------------------------------------------- for developers

void EventAngryGiantService::CheatSetRankAndLevel(Rank rank, int level) {
    GetRecord().Rank = rank;
    GetRecord().Level = level;
    MendRecord(GetRecord());
    SavePlayerCollection();
}

void EventAngryGiantService::CheatSetTrophy(int trophy) {
    GetRecord().Trophy = trophy;
    MendRecord(GetRecord());
    SavePlayerCollection();
}

void EventAngryGiantService::CheatReRollBotTrophy() {
    CreateAndCalculateBotTrophyInNewSeason();
    SavePlayerCollection();
}
