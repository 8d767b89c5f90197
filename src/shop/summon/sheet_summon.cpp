#include "shop/summon/sheet_summon.h"

#include <algorithm>

#include "engine/format.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "shop/summon/modal_gacha_show_reward.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_gacha_rate_info, modal_gacha_ad_confirm;

static GachaService& Service() { return PlayerService::Of<GachaService>(); }
static const Gacha::GachaConfigData& Config() { return Service().GachaConfigData(); }

// Shows an ad, then summons from the pool and shows the finds. They are shown even if the page that asked (`asking`) has closed meanwhile.
static void SummonByAd(GachaType type, Ref<Modal> asking = {}) {
    PlayerService::Of<AdsService>().ShowAd(
        [type, asking](bool isWatched) {
            if (!isWatched) return;
            if (asking) UIService::CloseModal(asking->Owner(), false);
            GachaDataReward finds{{}, type};
            Service().GachaByAds(type, finds.rewards);
            ModalGachaShowReward::Open(std::move(finds), false).Forget();
        },
        GachaService::GetAdPlacement(type), "");
}

// ---------------------------------------------------------------- a pool

void GachaElementViewUI::Created() {
    _normalGachaBtn->OnClick = [this] { OnClickedGacha(false); };
    _premiumGachaBtn->OnClick = [this] { OnClickedGacha(true); };
    _adsGachaBtn->onClick = [this] { OnClickedAds(); };
    _rateInfoBtn->onClick = [this] { UIService::OpenModal(modal_gacha_rate_info, {_currentLevel}); };
    Sub(this, MessageId::on_gacha_success, [this](const Message&) { ReloadData(); });
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::gem) ReloadData();
    });
    Sub(this, MessageId::close_pop_up_gacha_show_reward, [this](const Message&) { _inTutorial = false; });
}

void GachaElementViewUI::ReloadData() {
    int left = 0;
    _currentLevel = Service().GetLevelGacha(Service().GetNumberOfGacha(_gachaType), left);
    _gachaName->Set(LocalizeService::GetLocalizedString(engine::EnumName(_gachaType)));
    _levelTxt->Set(LocalizeService::GetLocalizedString("level_gacha_x", {_currentLevel}));
    _processUI->SetData(left, Config().GetGachaLevelUpRequire(_currentLevel), Service().IsMaxLevel(_currentLevel));
    _normalGachaBtn->SetData(Config().GetPriceNormalGacha().GetPrice(), Config().NumberOfGachaNormal(), Service().CanGachaNormal());
    _premiumGachaBtn->SetData(Config().GetPricePremiumGacha().GetPrice(), Config().NumberOfGachaPremium(), Service().CanGachaPremium());
    UpdateAdsButton();
}

void GachaElementViewUI::UpdateAdsButton() {
    _adsGachaBtn->SetData(Service().GetNumberOfGachaAd(_gachaType), Service().AdsOf(_gachaType), [this] { UpdateAdsButton(); });
}

void GachaElementViewUI::OnClickedGacha(bool isPremium) {
    if (Service().IsShowReward) return;
    GachaDataReward finds{{}, _gachaType};
    const ResultCode code =
        isPremium ? Service().GachaPremium(_gachaType, finds.rewards) : Service().GachaNormal(_gachaType, finds.rewards);
    if (!code.IsSuccess()) return UIService::ShowLogicCodePopup(code.LogicCode);
    ModalGachaShowReward::Open(std::move(finds), _inTutorial).Forget();
}

void GachaElementViewUI::OnClickedAds() {
    if (Service().IsShowReward) return;
    if (const ResultCode code = Service().CheckCanWatchAd(_gachaType); !code.IsSuccess())
        return UIService::ShowLogicCodePopup(code.LogicCode);
    if (Service().GetNumberOfGachaAd(_gachaType) >= GachaConstant::MAX_GACHA_AD_LEVEL) SummonByAd(_gachaType);
    else UIService::OpenModal(modal_gacha_ad_confirm, {_gachaType});
}

// ---------------------------------------------------------------- the page of all pools

void SheetSummon::Created() {
    Sub(this, MessageId::new_day, [this](const Message&) { ReloadData(); });
    Sub(this, MessageId::on_gacha_success, [this](const Message&) { HideTutorialHand(); });
}

void SheetSummon::ReloadData() {
    Service().CheckNewDay();
    _timeRefesh->SetData(Service().GetNextDayRefreshTime());
    for (const auto& pool : _gachaElements) pool->ReloadData();
}

Task<> SheetSummon::WillEnter(Args args) {
    ReloadData();
    if (const int* pool = args.Get<int>(0)) ShowTutorialHand(*pool, true, false).Forget();
    return {};
}

// Points at the given pool. If that is -1, points at the open pool from which the player has drawn least, as long as he can pay a summons.
Task<> SheetSummon::ShowTutorialHand(int gachaType, bool autoHide, bool inTutorial) {
    constexpr double kSeconds = 3;
    engine::Life& life = _tutorialHandLife.Restart();
    if (gachaType < 0 && !Service().CanGachaNormal() && !Service().CanGachaPremium()) co_return;
    const auto given = [](const auto& pool) {
        const bool isLocked = !FeatureGate::IsOpen(GachaService::GetFeature(pool->_gachaType));
        return std::pair(isLocked, Service().GetNumberOfGacha(pool->_gachaType));
    };
    const auto pool = gachaType < 0 ? std::ranges::min_element(_gachaElements, {}, given)
                                    : std::ranges::find(_gachaElements, static_cast<GachaType>(gachaType),
                                          [](const auto& one) { return one->_gachaType; });
    if (pool == _gachaElements.end()) co_return;
    const Ref<GachaElementViewUI> shown = *pool;
    co_await engine::Frames(2, life);
    const bool isSmallOne = !Service().CanGachaPremium() && Service().CanGachaNormal();
    handTutorial->PointAt((isSmallOne ? shown->_normalGachaBtn : shown->_premiumGachaBtn)->Owner(), TutorialHandDirection::left_up);
    shown->SetIntutorial(inTutorial);
    if (!autoHide) co_return;
    co_await engine::Delay(engine::Scaled{kSeconds}, life);
    HideTutorialHand();
}

// ---------------------------------------------------------------- the question before an ad

Task<> ModalGachaAdConfirm::Initialize(Args args) {
    const GachaType type = args.Or(0, GachaType::gear);
    const int number = Service().GetNumberOfGachaAd(type);
    gearIcon->SetActive(type == GachaType::gear);
    skillIcon->SetActive(type == GachaType::skill);
    petIcon->SetActive(type == GachaType::pet);
    numberSummonTxt->Set(fmt::format("x{}", number));
    summonBtn->_processTxt->Set(LocalizeService::GetLocalizedString("summon_x", {number}));
    contentTxt->Set(LocalizeService::GetLocalizedString(
        "gacha_ad_content_1", {std::min(number + 1, GachaConstant::MAX_GACHA_AD_LEVEL), GachaConstant::MAX_GACHA_AD_LEVEL}));
    cancelBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    summonBtn->onClick = [this, type] {
        const ResultCode code = Service().CheckCanWatchAd(type);
        if (!code.IsSuccess()) return UIService::ShowLogicCodePopup(code.LogicCode);
        SummonByAd(type, this);
    };
    return {};
}

// ---------------------------------------------------------------- the chances

void GachaRateRowUI::SetData(const Gacha::RateRarityConfig& row) {
    const engine::Color color = RarityService::GetColor(row.rarity);
    _iconRarity->SetSprite(LoadSpriteService::LoadHolderRaritySprite(row.rarity));
    _rarityName->Set(LocalizeService::GetLocalizedString(engine::EnumName(row.rarity)));
    _rateTxt->Set(engine::Format("{0:0.00}%", {row.rate}));
    _rarityName->color = _rateTxt->color = color;
}

Task<> ModalGachaRateInfoUI::Initialize(Args args) {
    _rateConfigs = Config().GetGachaRateConfigs();
    _backBtn->onClick = [this] { Show(_currentLevelIndex - 1); };
    _nextBtn->onClick = [this] { Show(_currentLevelIndex + 1); };
    Show(args.Or(0, 1) - 1);
    return {};
}

void ModalGachaRateInfoUI::Show(int levelIndex) {
    const int last = static_cast<int>(_rateConfigs.size()) - 1;
    _currentLevelIndex = std::clamp(levelIndex, 0, std::max(0, last));
    _backBtn->Owner().SetActive(_currentLevelIndex > 0);
    _nextBtn->Owner().SetActive(_currentLevelIndex < last);
    if (last < 0) return;
    const Gacha::GachaRateConfig& level = _rateConfigs[static_cast<size_t>(_currentLevelIndex)];
    _levelText->Set(LocalizeService::GetLocalizedString("level_x", {level.summonLevel}));
    for (size_t i = 0; i < _rows.size(); ++i) {
        _rows[i]->Owner().SetActive(i < level.rateRarityConfigs.size());
        if (i < level.rateRarityConfigs.size()) _rows[i]->SetData(level.rateRarityConfigs[i]);
    }
}
