#pragma once
// The league of those who fight the angry giant. A season lasts a week: the player and nine rivals, who are settled when it begins and
// show what they have day by day. Who enters after its end reads first what became of it. What he is paid in, candy, the sweet shop
// takes (sweet_shop.cpp).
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

    // ---- the one door. It lets nobody into a new season before he has seen the result of his last.
    EventType GetEventType() const override { return EventType::event_angry_giant; }
    bool IsOpen() const override { return _data && IEventType::IsOpen(); }
    Duration GetTimeRemain() const override { return GetRemainTimeToEndSeason(); }
    ShowNotificationType GetNotificationType() override;
    ResultCode OnEnterEventCalculate() override;  // EVENT_ANGRY_GIANT_SEASON_ENDED when it has closed one
    bool Enter() override { return Enter(modal_event_angry_giant); }
    bool EnterShop() { return Enter(modal_event_angry_giant_shop); }
    const std::optional<EventAngryGiant::EventAngryGiantEnterModeMessage>& SeasonResult() const {
        return _lastSeason;
    }  // that he has not read yet
    void OnSeasonResultShown() { _lastSeason.reset(); }
    bool IsSeasonOver() { return CountSeasonsSince() > 0; }  // and nobody has closed it

    // ---- the table
    std::vector<EventAngryGiant::PlayerEventAngryGiantBot> GetRankingPlayers();
    const EventAngryGiant::AngryGiantRankPositionCsv& GetRankPositionDataForBot(int place) {
        return Data().GetRankPositionData(GetRank(), place);
    }
    Rank GetRank() { return GetRecord().Rank; }
    int GetPlayerTrophy() { return GetRecord().Trophy; }
    int GetBattleLevel() { return GetRecord().Level; }
    Duration GetRemainTimeToEndSeason() const;
    Duration GetRemainTimeToRefreshDay() {
        return TimeService::GetNextDayMidNightOfTime(GetRecord().TimeRefresh) - TimeService::CurrentTime();
    }

    // ---- keys
    int CountKeys();
    int GetMaxKeyReset() { return Data().config.maxKeyReset + (IsPurchaseSpecialPack() ? Data().specialPackBonus.bonusKey : 0); }
    AdLimit KeyAds() { return {Data().config.maxAdReset, GetRecord().WatchAdNumber}; }
    bool CanWatchAdToGetKey() { return !KeyAds().IsUsedUp(); }
    ResultCode OnWatchAdToGetKey();
    int GetGemNeedToChangeKey();
    ResultCode OnUseGemToGetKey();

    // ---- fights. Nothing is taken before one is over.
    ResultCode EnterBattleByKey();
    float GetBattleTime() const { return Data().config.battleDuration; }
    struct Pay {
        int trophies = 0;
        std::vector<ResourceItem> rewards;
    };
    Pay GetPay(bool isWon);  // of the next fight
    void OnBattleWin() { Settle(true); }
    void OnBattleLose() { Settle(false); }
    void ShowPage();  // after a fight, whether or not there is a network

    // ---- the sweet shop
    static constexpr DayStall SWEET_SHOP{MoneyType::candy, SpendSource::angry_giant_shop, EarnSource::angry_giant_event_shop};
    const std::vector<EventAngryGiant::PlayerEventAngryGiantShopItem>& GetShopItems() { return GetRecord().ShopDailyItems; }
    const EventAngryGiant::AngryGiantShopHeroCsv& GetShopHeroCsv() const { return Data().angryGiantShopHeroCsv; }
    void CreateAndCalculateShopDailyReward();
    EventAngryGiant::RefreshShopType GetRefreshShopType();
    int MaxNumberShopRefreshFree() {
        return Data().config.numberRefreshShopFree + (IsPurchaseSpecialPack() ? Data().specialPackBonus.bonusRefreshShop : 0);
    }
    AdLimit ShopAds() { return {Data().config.numberRefreshShopByAd, GetRecord().ShopRefreshItemNumberAd}; }
    void OnShopRefreshDailyItems(std::function<void(ResultCode)> callback);
    void ShopRefreshDailyItems(EventAngryGiant::RefreshShopType refreshShopType);
    ResultCode OnShopDailyItemPurchase(int itemSlot);
    ResultCode OnBuyHero();

    // ---- the special pack
    bool IsPurchaseSpecialPack() { return GetRecord().IsPurchaseSpecialPack; }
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
    void OpenPage(ModalType page, bool playAnimation = true);
    void FillUpKeys();
    int64_t CountSeasonsSince();  // the one in which he has played
    std::vector<ResourceItem> PayForPlace(int place);
    void BeginSeason(Rank rank);
    void LeaveSeasonAhead();
    ResultCode CloseSeason(int64_t seasonsSince);
    void CreateAndCalculateBotTrophyInNewSeason();
    void Settle(bool isWon);
    const EventAngryGiant::EventAngryGiantConfigData* _data = nullptr;
    std::optional<EventAngryGiant::EventAngryGiantEnterModeMessage> _lastSeason;
};
