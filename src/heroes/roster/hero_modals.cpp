#include "heroes/roster/hero_modals.h"

#include <algorithm>

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "heroes/roster/hero_looks.h"
#include "uikit/feature_gate.h"
#include "uikit/close_pages_and_go.h"
#include "uikit/menu_messages.h"

extern const ModalType modal_not_enough_elder_stone, modal_daily_quest, modal_mine;

namespace {

HeroService& Heroes() { return PlayerService::Of<HeroService>(); }
MoneyService& Money() { return PlayerService::Of<MoneyService>(); }

}  // namespace

// ---------------------------------------------------------------- ascension

Task<> ModalAscension::Initialize(Args args) {
    _heroType = args.Or(0, 0);
    ascensionBtn->onClick = [this] { OnClickAscension(); };
    heroNameTxt->Set(HeroLooks::Name(_heroType));
    HeroLooks::ShowFigure(*_heroSpine, _heroType);
    const int level = Heroes().GetHeroLevel(_heroType);
    const auto& config = Heroes().HeroConfigData();
    std::tie(_canAscend, _nextData) = config.GetHeroAscensionConfig(level);
    if (!_canAscend) return {};
    currentLevelTxt->Set(std::to_string(_nextData.heroLevel));
    nextLevelTxt->Set(std::to_string(_nextData.nextLevel));
    const auto [hasAscended, active] = config.GetActiveAscension(level);
    effectContainer->SetActive(hasAscended);
    singleEffectTxt->Owner().SetActive(!hasAscended);
    currentEffectTxt->Set(active.GetOwnedEffectDescription());
    nextEffectTxt->Set(_nextData.GetOwnedEffectDescription());
    singleEffectTxt->Set(active.GetOwnedEffectDescription());
    LoadCost();
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::elder_stone) LoadCost();
    });
    return {};
}

// Closes the modal when there is nothing to ascend to. Initialize cannot do it: a modal cannot close while it opens.
void ModalAscension::DidPushEnter(Args) {
    if (!_canAscend) UIService::CloseModal(Owner());
}

void ModalAscension::LoadCost() {
    const BigNumber stones = Money().GetMoney(MoneyType::elder_stone);
    const bool isFree = _nextData.stoneNeed <= 0, isEnough = isFree || stones >= BigNumber(UnitType::normal, _nextData.stoneNeed);
    costTxt->Set(isFree ? LocalizeService::GetLocalizedString("daily_pack_free_name")
                        : fmt::format("{}/{}", stones.GetValueTextInNormal(), _nextData.stoneNeed));
    costTxt->color = isEnough ? enoughColor : poorColor;
    ascensionBtn->SetSprite(isEnough);
}

void ModalAscension::OnClickAscension() {
    const ResultCode result = Heroes().OnAscensionHero(_heroType);
    const Ref<ModalAscension> self = this;
    if (result.IsSuccess()) {
        Sound::PlayUISound(AudioClipName::congratulation, true);
        UIService::CloseModal(Owner());
    } else if (result == LogicCode::NOT_ENOUGH_RESOURCES) {
        UIService::OpenModal(modal_not_enough_elder_stone, {Action([self] {
            if (self) self->LoadCost();
        })});
    } else {
        UIService::ShowLogicCodePopup(result.LogicCode);
    }
}

// ---------------------------------------------------------------- too few elder stones or experience shards

static void GoToDailyQuest() {
    if (!FeatureGate::CheckOpen(FeatureType::daily_quest) || !FeatureGate::CheckView(EnumName(modal_daily_quest))) return;
    Pub(nullptr, MessageId::close_all_main_menu_sheet);
    ClosePagesAndGo([] { UIService::OpenModal(modal_daily_quest); });
}

Task<> ModalNotEnoughElderStone::Initialize(Args args) {
    _callback = args.Or(0, Action());
    mineBtn->onClick = &GoToMine;
    dailyQuestBtn->onClick = &GoToDailyQuest;
    Sub(this, MessageId::shop_bundle_purchase_success, [this](const Message& m) {
        if (m.As<int>() == bundlePackId && _callback) _callback();
    });
    return {};
}

void ModalNotEnoughElderStone::GoToMine() {
    if (!FeatureGate::CheckOpen(FeatureType::mine) || !FeatureGate::CheckView(EnumName(modal_mine))) return;
    ClosePagesAndGo([] {
        Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{SheetType::sheet_expedition});
        constexpr int kMarketItems = 2;  // the MineSheetType of the page that sells elder stones
        UIService::OpenModal(modal_mine, {kMarketItems});
    });
}

Task<> ModalNotEnoughExpShard::Initialize(Args) {
    watchAdBtn->SetInteractable(Money().GetMoney(MoneyType::exp_shard).GetValueInInteger() <= 0 && Heroes().CanWatchAd());
    watchAdTxt->Set(LocalizeService::GetLocalizedString("instruction_watch_ad_exp_shard", {Heroes().GetExpShardReward()}));
    watchAdBtn->onClick = [this] { OnClickWatchAd(); };
    const bool isTowerOpen = FeatureGate::IsOpen(FeatureType::expedition) || !FeatureGate::IsOpen(FeatureType::daily_quest);
    towerWay->SetActive(isTowerOpen);
    questWay->SetActive(!isTowerOpen);
    towerBtn->onClick = [this] { GoToTower().Forget(); };
    questBtn->onClick = &GoToDailyQuest;
    Sub(this, MessageId::shop_bundle_purchase_success, [this](const Message& m) {
        if (m.As<int>() == bundlePackId) Pub(this, MessageId::on_reload_sheet_charater);
    });
    return {};
}

void ModalNotEnoughExpShard::OnClickWatchAd() {
    Heroes().HandleOnWatchAd([self = Ref<ModalNotEnoughExpShard>(this)](bool isWatched) {
        if (!isWatched) return;
        Pub(nullptr, MessageId::on_reload_sheet_charater);
        if (self) UIService::CloseModal(self->Owner());
    });
}

Task<> ModalNotEnoughExpShard::GoToTower() {
    if (!FeatureGate::CheckOpen(FeatureType::expedition)) co_return;
    co_await UIService::CloseModalAsync();
    Singleton::Of<DirectionService>().GotoFeature(DirectionType::tower, -1);
}

// ---------------------------------------------------------------- the choice of a hero

Task<> ModalSwapHero::Initialize(Args args) {
    _data = args.Or(0, ModalSwapHeroData());
    swapBtn->onClick = [this] { Swap().Forget(); };
    _allItems.SetTemplate(*heroItem);
    for (const int heroId : _data.poolHeroes) {
        Player::HeroDetailConfigCsv row;
        if (!Heroes().GetHeroDetailCsv(heroId, row)) continue;
        HeroChangeHeroItem& item = _allItems.Next();
        item.InitData(row, Heroes().GetPlayerHero(heroId), heroId == _data.heroSelected, [this](int id) { OnSelectAction(id); });
        item.SetLockObj(true);  // hides the padlock, even if the hero is not owned
    }
    const auto wanted = std::ranges::find_if(_data.poolHeroes, [](int heroId) { return !Heroes().IsHeroOwned(heroId); });
    if (_data.heroSelected >= 1) OnSelectAction(_data.heroSelected);
    else if (wanted != _data.poolHeroes.end()) OnSelectAction(*wanted);
    else if (!_data.poolHeroes.empty()) OnSelectAction(_data.poolHeroes.front());
    else swapBtn->SetInteractable(false);
    return {};
}

void ModalSwapHero::OnSelectAction(int heroId) {
    _selectingHero = heroId;
    Player::HeroDetailConfigCsv row;
    const bool isKnown = Heroes().GetHeroDetailCsv(heroId, row);
    heroNameTxt->Owner().SetActive(isKnown);
    rarityImg->Owner().SetActive(isKnown);
    _heroSpine->Owner().SetActive(isKnown);
    if (isKnown) {
        HeroLooks::ShowFigure(*_heroSpine, heroId);
        heroNameTxt->Set(HeroLooks::Name(heroId));
        rarityImg->SetSprite(LoadSpriteService::LoadHeroRarityIcon(row.heroRarity));
    }
    const bool isOwned = Heroes().IsHeroOwned(heroId);  // an owned hero cannot be chosen: the player would pay for nothing
    swapBtn->SetData(LocalizeService::GetLocalizedString(isOwned ? "already_owned" : "choose"), !isOwned && heroId != _data.heroSelected);
    for (const auto& item : _allItems) item->SelectItem(heroId);
}

Task<> ModalSwapHero::Swap() {
    const auto callback = _data.callbackSwap;  // a copy, as _data is destroyed with the modal
    const int heroId = _selectingHero;
    co_await UIService::CloseModalAsync(_data.modalLayer);
    if (callback) callback(heroId);
}
