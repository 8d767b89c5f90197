#pragma once
#include "foundation/result_code.h"
#include "playerdata/player_service.h"
#include "sidemodes/mine/miner_config_data.h"
#include "sidemodes/mine/player_miner.h"
#include "uikit/ad_limit.h"
#include "uikit/ads_service.h"
#include "uikit/day_stall.h"
#include "uikit/notification_service.h"

extern const ModalType modal_mine_special_pack;

ENUM(PlayMineType, None, Free, Ad)

// The tunnels under the stage. Somebody digs there for the player: a few times a day he claims a cart of crystals, and with them he
// trades and wins heroes over. What a run of the cart has brought is counted when somebody looks, from the time at which it ends.
class MinerService final : public PlayerServiceOf<PlayerMinerCollection> {
public:
    MinerService();
    void Initialize() override;
    const Miner::Model::MinerConfigData& Config() const { return *_config; }

    // ---- claims
    int MaxTimePlayFree() { return _config->maxTimePlayFree + (IsPurchasesSpecialPack() ? _config->timePlayFreeBonus : 0); }
    AdLimit ClaimsByAd() { return {_config->maxTimePlayByAd, GetRecord().TimePlayByAd}; }
    int GetTimePlayFree() { return GetRecord().TimePlayFree; }
    PlayMineType GetPlayMineType();
    bool CanEnterMine() { return GetPlayMineType() != PlayMineType::None; }
    void SetTimePlay(PlayMineType playMineType, bool isWin);  // only what was won counts
    void ShowNoPlayLeft();                                    // today: the pack has more, or there is nothing before tomorrow
    void ClaimIdleReward(std::function<void(bool isClaimed)> onFinish, AdPlacementType placement = AdPlacementType::default_);
    int GetMineIdleReward(int currentLevel);
    ShowNotificationType GetNotification();

    int MineLevel() { return GetRecord().MineLevel; }
    int MineLevelExp() { return GetRecord().MineLevelExp; }
    bool IsMineMaxLevel() { return MineLevel() >= _config->maxMineIdleLevel; }

    // ---- recruits: one run at a time
    int RecruitRequire(const MinerHeroRecruitCsv& row);       // runs
    const PlayerMinerHeroRecruit* IsHaveAnyHeroRecruiting();  // none while nobody is on a run
    PlayerMinerHeroRecruit GetPlayerHeroRecruit(int heroId);  // whoever is owned counts as claimed
    bool HasAllHeroes();                                      // nobody is left to be won over
    ResultCode OnRecruitHero(int heroId);
    ResultCode OnClaimRecruitHero(int heroId);
    void EndRun();  // for developers

    // ---- the market
    const std::vector<PlayerMinerMarketItem>& GetMarketItems();
    static constexpr DayStall MARKET{MoneyType::crystal, SpendSource::market_item, EarnSource::market_item};
    ResultCode OnMarketItemPurchase(const PlayerMinerMarketItem& shown);  // what has gone meanwhile is not sold for something else
    ResultCode OnMarketItemRefresh();
    bool CanRefreshMarket() { return GetRecord().MarketItemRefreshNumber < _config->numberRefresh; }

    // ---- the special pack
    bool IsPurchasesSpecialPack() { return GetRecord().IsPurchasedSpecialPack; }
    void OnPurchaseSpecialPack();
    static void ShowPopupBuyCrystalBundle() { UIService::OpenModal(modal_mine_special_pack); }

    // ---- the field, on which nobody digs yet. It keeps its own things in the record, and saves what it has changed.
    PlayerMinerCollection& ForField() { return GetRecord(); }
    PlayerMinerArea GetCurrentArea();  // the highest that he has reached; the first to begin with
    bool CanSweep(int areaId) { return areaId < GetCurrentArea().Id; }
    void CheatUnlockArea(int areaId, int level);
    int GetHeroEquippedId();  // until he chooses one for the mine, whoever fights
    void SetHeroSelected(int heroId);
    int GetTimeReRoll(bool resumeGame);

protected:
    void MendRecord(PlayerMinerCollection& record) override;

private:
    void OnNewDay() override;
    void Claim(PlayMineType playMineType);
    void AddMineExp(int quantity);
    void CountRuns();
    void PayBackRuns();
    void CreateAndCalculateMarketItem();
    static void PushNotification() { Singleton::Of<NotificationService>().PushNotification(NotificationType::mine); }
    const Miner::Model::MinerConfigData* _config = nullptr;
};
