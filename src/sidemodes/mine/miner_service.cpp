#include "sidemodes/mine/miner_service.h"

#include <algorithm>
#include <cmath>

#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "heroes/hero_service.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"

extern const ModalType modal_pop_up_confirm;

static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
static BigNumber ToBigNumber(int amount) { return {UnitType::normal, amount}; }

MinerService::MinerService() : PlayerServiceOf("player_miner", &PlayerMinerCollection::TimeRefresh) {}

void MinerService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Miner::Model::MinerConfigData>();
    CreateOrLoadPlayerCollection();
    Listen(MessageId::on_earn_hero, [this](const Message&) { RefundRecruitmentOfOwnedHeroes(); });
}

void MinerService::MendRecord(PlayerMinerCollection& record) {
    RekeyById(record.HeroRecruits, &PlayerMinerHeroRecruit::HeroType);
    RekeyById(record.MerchantItems, &PlayerMineMerchantItem::SlotId);
    RekeyById(record.PlayerMinerAreas, &PlayerMinerArea::Id);
    if (_config->maxMineIdleLevel > 0) record.MineLevel = std::min(record.MineLevel, _config->maxMineIdleLevel);
    record.MineLevel = std::max(1, record.MineLevel);
    if (const auto need = _config->GetExpRequireNextLevel(record.MineLevel)) record.MineLevelExp = std::min(record.MineLevelExp, *need);
    for (int32_t* count : {&record.MineLevelExp, &record.TimePlayFree, &record.TimePlayByAd, &record.MarketItemRefreshNumber})
        *count = std::max(0, *count);
    for (auto& [heroId, recruit] : record.HeroRecruits) {
        recruit.HeroRecruitNumber = std::max(0, recruit.HeroRecruitNumber);
        if (engine::EnumName(recruit.HeroRecruitState).empty()) recruit.HeroRecruitState = MinerHeroRecruitState::available_to_recruit;
    }
    const auto isOffer = [](const PlayerMinerMarketItem& item) {
        return item.Cost > 0 && item.ItemSelling.ResourceBigNumber > BigNumber();
    };
    if (!std::ranges::all_of(record.MarketItems, isOffer)) record.MarketItems.clear();  // so that GetMarketItems picks new offers
}

void MinerService::OnNewDay() {
    GetRecord().OnNewDay();
    CreateAndCalculateMarketItem();
    PushNotification();
}

// ---------------------------------------------------------------- claims

PlayMineType MinerService::GetPlayMineType() {
    if (GetUsedFreeClaims() < MaxTimePlayFree()) return PlayMineType::Free;
    return ClaimsByAd().IsUsedUp() ? PlayMineType::None : PlayMineType::Ad;
}

void MinerService::SetTimePlay(PlayMineType playMineType, bool isWin) {
    if (!isWin || playMineType == PlayMineType::None) return;
    if (playMineType == PlayMineType::Free) ++GetRecord().TimePlayFree;
    else ClaimsByAd().CountAd();
    SavePlayerCollection();
    PushNotification();
}

void MinerService::ShowNoPlayLeft() {
    if (IsPurchasesSpecialPack()) UIService::ShowToastNotification(LocalizeService::GetLocalizedString("reach_limited_time_play_mine"));
    else ShowPopupBuyCrystalBundle();
}

void MinerService::ClaimIdleReward(std::function<void(bool)> onFinish, AdPlacementType placement) {
    const PlayMineType type = GetPlayMineType();
    if (type != PlayMineType::Ad) {
        Claim(type);
        return onFinish(type == PlayMineType::Free);
    }
    PlayerService::Of<AdsService>().ShowAd(
        [this, onFinish = std::move(onFinish)](bool isWatched) {
            if (isWatched) Claim(PlayMineType::Ad);
            onFinish(isWatched);
        },
        placement, "");
}

void MinerService::Claim(PlayMineType playMineType) {
    const ResourceItem crystals(MoneyType::crystal, ToBigNumber(GetMineIdleReward(MineLevel())));
    if (playMineType == PlayMineType::None || crystals.ResourceBigNumber <= BigNumber()) return;
    AddMineExp(_config->expMineReceived);
    SetTimePlay(playMineType, true);
    ResourceService::Add(crystals, EarnSource::idle_reward_mine, std::to_string(crystals.ResourceId));
    UIService::ShowReward(crystals);
}

int MinerService::GetMineIdleReward(int currentLevel) {
    const int amount = _config->GetMineIdleReward(currentLevel);
    return amount + (IsPurchasesSpecialPack() ? static_cast<int>(_config->idleRewardsBonus * static_cast<float>(amount)) : 0);
}

void MinerService::AddMineExp(int quantity) {
    PlayerMinerCollection& record = GetRecord();
    if (IsMineMaxLevel()) return;
    record.MineLevelExp += quantity;
    for (auto need = _config->GetExpRequireNextLevel(record.MineLevel); need && record.MineLevelExp >= *need;
         need = _config->GetExpRequireNextLevel(record.MineLevel)) {
        record.MineLevelExp -= *need;
        ++record.MineLevel;
    }
}

ShowNotificationType MinerService::GetNotification() {
    if (!FeatureGate::IsOpen(FeatureType::mine)) return ShowNotificationType::none;
    const PlayMineType type = GetPlayMineType();
    return type == PlayMineType::Free ? ShowNotificationType::dot
           : type == PlayMineType::Ad ? ShowNotificationType::ad
                                      : ShowNotificationType::none;
}

// ---------------------------------------------------------------- recruits

int MinerService::RecruitRequire(const MinerHeroRecruitCsv& row) {
    if (!IsPurchasesSpecialPack()) return row.recruitRequire;
    return std::max(1, static_cast<int>(std::nearbyint(_config->reduceHeroRecruitingSpeed * static_cast<float>(row.recruitRequire))));
}

void MinerService::UpdateHeroRecruits() {
    using enum MinerHeroRecruitState;
    const DateTime now = TimeService::CurrentTime();
    for (auto& [heroId, recruit] : GetRecord().HeroRecruits) {
        const MinerHeroRecruitCsv* row = _config->heroRecruitMap.Find(heroId);
        if (recruit.HeroRecruitState != available_to_recruit && recruit.HeroRecruitState != recruiting) continue;
        // A run ends at the latest its full length from now, even if it was begun while the clock was ahead.
        if (row) recruit.HeroRecruitTimeFinish = std::min(recruit.HeroRecruitTimeFinish, now + Duration::FromSeconds(row->timeRecruit));
        if (recruit.HeroRecruitState == recruiting && recruit.HeroRecruitTimeFinish <= now) {
            ++recruit.HeroRecruitNumber;
            recruit.HeroRecruitState = available_to_recruit;
        }
        if (row && recruit.HeroRecruitNumber >= RecruitRequire(*row)) recruit.HeroRecruitState = done_not_claim;
    }
}

const PlayerMinerHeroRecruit* MinerService::IsHaveAnyHeroRecruiting() {
    UpdateHeroRecruits();
    for (const auto& [heroId, recruit] : GetRecord().HeroRecruits)
        if (recruit.HeroRecruitState == MinerHeroRecruitState::recruiting) return &recruit;
    return nullptr;
}

PlayerMinerHeroRecruit MinerService::GetPlayerHeroRecruit(int heroId) {
    UpdateHeroRecruits();
    const PlayerMinerHeroRecruit* known = GetRecord().HeroRecruits.Find(heroId);
    PlayerMinerHeroRecruit recruit = known ? *known : PlayerMinerHeroRecruit{.HeroType = heroId};
    if (PlayerService::Of<HeroService>().IsHeroOwned(heroId)) recruit.HeroRecruitState = MinerHeroRecruitState::done;
    return recruit;
}

bool MinerService::HasAllHeroes() {
    return std::ranges::all_of(_config->heroRecruits, [this](const MinerHeroRecruitCsv& row) {
        return GetPlayerHeroRecruit(row.heroId).HeroRecruitState == MinerHeroRecruitState::done;
    });
}

ResultCode MinerService::OnRecruitHero(int heroId) {
    const MinerHeroRecruitCsv* row = _config->heroRecruitMap.Find(heroId);
    if (!row) return LogicCode::MINER_HERO_RECRUIT_NOT_HAVE_DATA;
    if (IsHaveAnyHeroRecruiting()) return LogicCode::MINER_HAVE_HERO_RECRUITING;
    if (!Money().IsHaveEnoughMoney(MoneyType::crystal, row->cost)) return ShowPopupBuyCrystalBundle(), LogicCode::NOT_ENOUGH_RESOURCES;
    PlayerMinerHeroRecruit recruit = GetPlayerHeroRecruit(heroId);
    if (recruit.HeroRecruitState != MinerHeroRecruitState::available_to_recruit) return LogicCode::MINER_HERO_CAN_NOT_RECRUIT;
    recruit.HeroRecruitState = MinerHeroRecruitState::recruiting;
    recruit.HeroRecruitTimeFinish = TimeService::CurrentTime() + Duration::FromSeconds(row->timeRecruit);
    GetRecord().HeroRecruits[heroId] = recruit;
    SavePlayerCollection();
    Money().SubMoney(MoneyType::crystal, ToBigNumber(row->cost), SpendSource::market_hero, std::to_string(heroId));
    return LogicCode::SUCCESS;
}

ResultCode MinerService::OnClaimRecruitHero(int heroId) {
    if (GetPlayerHeroRecruit(heroId).HeroRecruitState != MinerHeroRecruitState::done_not_claim)
        return LogicCode::MINER_HERO_CAN_NOT_CLAIM_YET;
    GetRecord().HeroRecruits[heroId].HeroRecruitState = MinerHeroRecruitState::done;
    SavePlayerCollection();
    const ResourceItem hero(ResourceType::hero, heroId, 1);
    ResourceService::Add(hero, EarnSource::market_hero, "");
    UIService::ShowReward(hero);
    return LogicCode::SUCCESS;
}

void MinerService::CompleteMineCartRun() {
    for (auto& [heroId, recruit] : GetRecord().HeroRecruits)
        recruit.HeroRecruitTimeFinish = std::min(recruit.HeroRecruitTimeFinish, TimeService::CurrentTime());
    SavePlayerCollection();
}

void MinerService::RefundRecruitmentOfOwnedHeroes() {
    UpdateHeroRecruits();
    int crystals = 0;
    for (auto& [heroId, recruit] : GetRecord().HeroRecruits) {
        if (recruit.HeroRecruitState == MinerHeroRecruitState::done || !PlayerService::Of<HeroService>().IsHeroOwned(heroId)) continue;
        const MinerHeroRecruitCsv* row = _config->heroRecruitMap.Find(heroId);
        const int runs = recruit.HeroRecruitNumber + (recruit.HeroRecruitState == MinerHeroRecruitState::recruiting ? 1 : 0);
        recruit.HeroRecruitState = MinerHeroRecruitState::done;
        crystals += row ? runs * row->cost : 0;
    }
    if (crystals == 0) return;
    SavePlayerCollection();
    const ResourceItem back(MoneyType::crystal, ToBigNumber(crystals));
    ResourceService::Add(back, EarnSource::market_hero, "");
    UIService::ShowReward(back);
}

// ---------------------------------------------------------------- the market

void MinerService::CreateAndCalculateMarketItem() {
    const auto drawn = _config->GetNewMarketItemData(Miner::Model::MinerConfigData::MARKET_ITEM_MAX_RANDOM_ITEM);
    GetRecord().MarketItems = DayStall::MakeItems<PlayerMinerMarketItem>(drawn, &MinerMarketItemCsv::cost);
}

const std::vector<PlayerMinerMarketItem>& MinerService::GetMarketItems() {
    if (GetRecord().MarketItems.empty()) {
        CreateAndCalculateMarketItem();
        SavePlayerCollection();
    }
    return GetRecord().MarketItems;
}

ResultCode MinerService::OnMarketItemPurchase(const PlayerMinerMarketItem& shown) {
    std::vector<PlayerMinerMarketItem>& items = GetRecord().MarketItems;
    const auto item = std::ranges::find(items, shown.ItemSlot, &PlayerMinerMarketItem::ItemSlot);
    if (item == items.end() || !item->IsSameOffer(shown)) return LogicCode::MINER_MARKET_ITEM_NOT_HAVE;
    if (item->IsSold) return LogicCode::MINER_MARKET_ITEM_ALREADY_SOLD;
    if (!Money().IsHaveEnoughMoney(MoneyType::crystal, item->Cost)) return ShowPopupBuyCrystalBundle(), LogicCode::NOT_ENOUGH_RESOURCES;
    item->IsSold = true;
    SavePlayerCollection();
    MARKET.Sell(item->ItemSelling, item->Cost);
    return LogicCode::SUCCESS;
}

ResultCode MinerService::OnMarketItemRefresh() {
    if (!IsPurchasesSpecialPack()) return LogicCode::MINER_MARKET_ITEM_PACK_IS_NOT_PURCHASED_YET;
    if (!CanRefreshMarket()) return LogicCode::MINER_MARKET_ITEM_REFRESH_IS_MAX_NUMBER;
    CreateAndCalculateMarketItem();
    ++GetRecord().MarketItemRefreshNumber;
    SavePlayerCollection();
    return LogicCode::SUCCESS;
}

// ---------------------------------------------------------------- the special pack

void MinerService::OnPurchaseSpecialPack() {
    GetRecord().IsPurchasedSpecialPack = true;
    SavePlayerCollection();
    Turns::Wait(ViewQueueTurn::Reward, modal_pop_up_confirm,
        {ModalConfirmData{Localized("notice"), Localized("purchase_success"), {}, {}, Localized("confirm"), {}, false, false}});
    constexpr int kPackId = 8;  // id of the shop's card for the mine's special pack
    // The purchase is published now, whether or not the confirmation can open.
    Pub(this, MessageId::shop_special_purchase_success, kPackId);
    Pub(this, MessageId::on_mine_purchase_special_pack);
    PushNotification();
}
