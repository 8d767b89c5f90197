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

// The mine under the stage. A few times a day the player claims a cart of crystals. He spends them on the market's goods, and on runs of
// the cart that recruit heroes. A run that has ended is counted when the heroes' state is next asked for.
class MinerService final : public PlayerServiceOf<PlayerMinerCollection> {
public:
    MinerService();
    void Initialize() override;
    const Miner::Model::MinerConfigData& Config() const { return *_config; }

    // ---- the carts of crystals that the player can claim each day
    // How many carts are free.
    int MaxTimePlayFree() { return _config->maxTimePlayFree + (IsPurchasesSpecialPack() ? _config->timePlayFreeBonus : 0); }
    // How many carts a day the player can claim by watching ads, and how many he has claimed so today.
    AdLimit ClaimsByAd() { return {_config->maxTimePlayByAd, GetRecord().TimePlayByAd}; }
    int GetUsedFreeClaims() { return GetRecord().TimePlayFree; }  // how many free carts of crystals the player has claimed today
    PlayMineType GetPlayMineType();  // whether the next cart of crystals is free, costs an ad, or has to wait for tomorrow
    bool CanEnterMine() { return GetPlayMineType() != PlayMineType::None; }
    void SetTimePlay(PlayMineType playMineType, bool isWin);  // notes that a cart of crystals was claimed; does nothing if isWin is false
    void ShowNoPlayLeft();  // offers the special pack, which brings more carts a day; its owners are told that none is left today
    void ClaimIdleReward(std::function<void(bool isClaimed)> onFinish, AdPlacementType placement = AdPlacementType::default_);
    int GetMineIdleReward(int currentLevel);
    ShowNotificationType GetNotification();

    int MineLevel() { return GetRecord().MineLevel; }
    int MineLevelExp() { return GetRecord().MineLevelExp; }  // experience gained since the present level began
    bool IsMineMaxLevel() { return MineLevel() >= _config->maxMineIdleLevel; }

    // ---- recruits: one run at a time
    int RecruitRequire(const MinerHeroRecruitCsv& row);       // how many runs of the mine's cart it takes to recruit this hero
    const PlayerMinerHeroRecruit* IsHaveAnyHeroRecruiting();  // the hero who is being recruited by a run of the mine's cart; null: none
    // How far the player has come in recruiting this hero. The state is `done` for every hero whom the player owns.
    PlayerMinerHeroRecruit GetPlayerHeroRecruit(int heroId);
    bool HasAllHeroes();                        // whether the player owns all heroes who can be recruited
    ResultCode OnRecruitHero(int heroId);       // pays for a run of the cart for this hero, and starts it
    ResultCode OnClaimRecruitHero(int heroId);  // gives the player the hero, once the cart has finished all runs that recruit him
    void CompleteMineCartRun();                 // for developers: ends the cart's current run at once

    // ---- the market
    const std::vector<PlayerMinerMarketItem>& GetMarketItems();
    static constexpr DayStall MARKET{MoneyType::crystal, SpendSource::market_item, EarnSource::market_item};
    ResultCode OnMarketItemPurchase(const PlayerMinerMarketItem& shown);  // refused if its slot holds another offer than `shown` by now
    ResultCode OnMarketItemRefresh();  // puts new goods on the market, if the player may still do so today
    bool CanRefreshMarket() { return GetRecord().MarketItemRefreshNumber < _config->numberRefresh; }

    // ---- the special pack
    bool IsPurchasesSpecialPack() { return GetRecord().IsPurchasedSpecialPack; }
    void OnPurchaseSpecialPack();
    static void ShowPopupBuyCrystalBundle() { UIService::OpenModal(modal_mine_special_pack); }

    // ---- for a play field, which the game does not have yet. It keeps its things in this record, and saves what it has changed.
    PlayerMinerCollection& RecordForPlayField() { return GetRecord(); }
    PlayerMinerArea GetCurrentArea();  // the highest area that the player has reached; at first area 1
    bool CanSweep(int areaId) { return areaId < GetCurrentArea().Id; }
    void CheatUnlockArea(int areaId, int level);
    int GetHeroEquippedId();  // the hero chosen for the mine; until one is chosen, the one who fights
    void SetHeroSelected(int heroId);
    int GetTimeReRoll(bool resumeGame);  // how often the merchant's offers were rerolled; begins at 0 if no game is resumed

protected:
    void MendRecord(PlayerMinerCollection& record) override;

private:
    void OnNewDay() override;
    void Claim(PlayMineType playMineType);
    void AddMineExp(int quantity);
    void UpdateHeroRecruits();              // ends the cart's run when its time is over, and notes which heroes can be claimed
    void RefundRecruitmentOfOwnedHeroes();  // gives back the crystals paid for heroes whom the player has got elsewhere
    void CreateAndCalculateMarketItem();    // picks new offers for the market at random
    // Updates the red dot of the mine.
    static void PushNotification() { Singleton::Of<NotificationService>().PushNotification(NotificationType::mine); }
    const Miner::Model::MinerConfigData* _config = nullptr;
};
