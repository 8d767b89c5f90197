#pragma once
// The league of the angry giant. For a season of a week the player competes with nine rivals, whose trophies are drawn when it begins and
// shown day by day. If he enters after its end, he is shown the result first. Fights pay candy, with which he buys in the sweet shop
// (sweet_shop.cpp).
#include "events/event_service.h"
#include "events/giant/player_event_angry_giant.h"
#include "playerdata/player_service.h"
#include "uikit/ad_limit.h"
#include "uikit/day_stall.h"

extern const ModalType modal_event_angry_giant, modal_event_angry_giant_shop;

class EventAngryGiantService final : public PlayerServiceOf<EventAngryGiant::PlayerEventAngryGiantCollection>, public IEventType {
public:
    using Rank = EventAngryGiant::EventAngryGiantRankType;
    EventAngryGiantService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    const EventAngryGiant::EventAngryGiantConfigData& Data() const;

    // ---- entering. The player is shown the result of his last season before a page of the new one
    EventType GetEventType() const override { return EventType::event_angry_giant; }
    bool IsOpen() const override { return _data && IEventType::IsOpen(); }
    Duration GetTimeRemain() const override { return GetRemainTimeToEndSeason(); }
    ShowNotificationType GetNotificationType() override;
    ResultCode OnEnterEventCalculate() override;  // returns EVENT_ANGRY_GIANT_SEASON_ENDED if it has closed a season
    bool Enter() override { return Enter(modal_event_angry_giant); }
    bool EnterShop() { return Enter(modal_event_angry_giant_shop); }  // like Enter, but opens the event's shop
    // The result of a past season that the player has not been shown yet.
    const std::optional<EventAngryGiant::EventAngryGiantEnterModeMessage>& SeasonResult() const { return _lastSeasonResult; }
    void OnSeasonResultShown() { _lastSeasonResult.reset(); }
    bool IsSeasonOver() { return CountSeasonsSinceRecord() > 0; }  // whether the record's season has ended and is not closed yet

    // ---- the ranking
    std::vector<EventAngryGiant::PlayerEventAngryGiantBot> GetRankingPlayers();  // the rivals and the player, best first
    // What this place in the season's table brings, to a rival or to the player: rewards, and a rise or fall in rank.
    const EventAngryGiant::AngryGiantRankPositionCsv& GetRankPositionDataForBot(int place) {
        return Data().GetRankPositionData(GetRank(), place);
    }
    Rank GetRank() { return GetRecord().Rank; }  // the player's league, not his place in it
    int GetPlayerTrophy() { return GetRecord().Trophy; }
    int GetBattleLevel() { return GetRecord().Level; }  // the next fight's level; it rises with each win
    Duration GetRemainTimeToEndSeason() const;
    Duration GetRemainTimeToRefreshDay() {
        return TimeService::GetNextDayMidNightOfTime(GetRecord().TimeRefresh) - TimeService::CurrentTime();
    }

    // ---- keys
    int CountKeys();
    // The number of keys with which the player begins each day, unless he has more.
    int GetMaxKeyReset() { return Data().config.maxKeyReset + (IsPurchaseSpecialPack() ? Data().specialPackBonus.bonusKey : 0); }
    AdLimit KeyAds() { return {Data().config.maxAdReset, GetRecord().WatchAdNumber}; }  // ads that give a key each
    bool CanWatchAdToGetKey() { return !KeyAds().IsUsedUp(); }
    ResultCode OnWatchAdToGetKey();
    int GetGemNeedToChangeKey();  // what the next key costs in gems
    ResultCode OnUseGemToGetKey();

    // ---- fights. The key is taken when a fight is over.
    ResultCode EnterBattleByKey();  // starts no fight: only checks that the event is open and the player has a key
    float GetBattleTime() const { return Data().config.battleDuration; }
    struct FightReward {
        int trophies = 0;
        std::vector<ResourceItem> rewards;
    };
    FightReward GetFightReward(bool isWon);  // what the next fight pays
    void OnBattleWin() { SettleFight(true); }
    void OnBattleLose() { SettleFight(false); }
    void ShowPage();  // after a fight: opens the league's page or the season's result, also without a network

    // ---- the sweet shop
    static constexpr DayStall SWEET_SHOP{MoneyType::candy, SpendSource::angry_giant_shop, EarnSource::angry_giant_event_shop};
    const std::vector<EventAngryGiant::PlayerEventAngryGiantShopItem>& GetShopItems() { return GetRecord().ShopDailyItems; }
    const EventAngryGiant::AngryGiantShopHeroCsv& GetShopHeroCsv() const { return Data().angryGiantShopHeroCsv; }
    void CreateAndCalculateShopDailyReward();               // draws new goods for the sweet shop
    EventAngryGiant::RefreshShopType GetRefreshShopType();  // whether new goods are free now, cost an ad, or are used up for today
    int MaxNumberShopRefreshFree() {
        return Data().config.numberRefreshShopFree + (IsPurchaseSpecialPack() ? Data().specialPackBonus.bonusRefreshShop : 0);
    }
    // The ads that renew the sweet shop's goods.
    AdLimit ShopAds() { return {Data().config.numberRefreshShopByAd, GetRecord().ShopRefreshItemNumberAd}; }
    void OnShopRefreshDailyItems(std::function<void(ResultCode)> callback);
    void ShopRefreshDailyItems(EventAngryGiant::RefreshShopType refreshShopType);
    ResultCode OnShopDailyItemPurchase(int itemSlot);  // buys the goods in this slot for candy
    ResultCode OnBuyHero();                            // buys the hero whom the sweet shop offers, for candy

    // ---- the special pack
    bool IsPurchaseSpecialPack() { return GetRecord().IsPurchaseSpecialPack; }  // whether the player has ever bought it
    void OnPurchaseSpecialPack(const std::string& productId);

    // ---- for developers
    void CheatSetRankAndLevel(Rank rank, int level);
    void CheatSetTrophy(int trophy);
    void CheatReRollBotTrophy();

protected:
    void FillNewRecord(EventAngryGiant::PlayerEventAngryGiantCollection&) override { FillUpKeys(); }
    void MendRecord(EventAngryGiant::PlayerEventAngryGiantCollection& record) override;

private:
    void OnNewDay() override;
    bool Enter(ModalType page);
    // Opens the page, or the result of the last season instead if the player has not seen it yet.
    void OpenPage(ModalType page, bool playAnimation = true);
    void FillUpKeys();
    int64_t CountSeasonsSinceRecord();  // seasons that have begun since the one of the record
    std::vector<ResourceItem> GiveRankPositionReward(int place);
    void BeginSeason(Rank rank);  // begins the present season, with the player in this rank
    void LeaveFutureSeason();     // goes back from a season that a wrong clock has begun too early to the one before it
    // Pays the reward for the player's place in the saved season and begins the present one. endedSeasonCount: the seasons that have ended
    // since he last played, the saved one included. Each but the first lowers his rank.
    ResultCode CloseSeason(int64_t endedSeasonCount);
    void CreateAndCalculateBotTrophyInNewSeason();  // makes up the season's rivals, with random names and trophies
    void SettleFight(bool isWon);                   // takes the key for the fight, and gives its rewards and trophies
    const EventAngryGiant::EventAngryGiantConfigData* _data = nullptr;
    // What the player sees first when he opens the event after the end of a season.
    std::optional<EventAngryGiant::EventAngryGiantEnterModeMessage> _lastSeasonResult;
};
