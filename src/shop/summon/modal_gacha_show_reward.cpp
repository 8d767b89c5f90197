#include "shop/summon/modal_gacha_show_reward.h"

#include "engine/scoped_flag.h"
#include "engine/sound.h"
#include "foundation/load_sprite_service.h"
#include "foundation/sound/audio_utility.h"

extern const ModalType modal_gacha_show_rewards;

using engine::EaseType, engine::Unscaled;

static GachaService& Service() { return PlayerService::Of<GachaService>(); }
static RarityEnum RarityOf(const GachaResourceData& find) {
    return RarityService::GetRarity(find.ResourceItem.ResourceType, find.ResourceItem.ResourceId);
}

// Waits for so many seconds, or until the player taps to hurry.
static Task<> WaitUnlessHurried(const bool& isHurried, double seconds, engine::Component& view) {
    const double end = view.GetGame().UnscaledNow() + seconds;
    while (!isHurried && view.GetGame().UnscaledNow() < end) co_await engine::NextFrame(view);
}

// ---------------------------------------------------------------- a card

engine::Color GachaRewardUI::Light() const { return RarityService::GetColor(_rarity); }

void GachaRewardUI::InitData(const GachaResourceData& find) {
    _rarity = RarityOf(find);
    _isNew = find.IsNew;
    _reward->InitData(find.ResourceItem, true);
    for (Object* part : {_container.Get(), _lightEffect.Get()}) engine::StopTweens(*part);
    _reward->Owner().SetActive(false);
    _foil->SetActive(false);
    _newSign->SetActive(false);
    _cover->SetActive(true);
    _lightEffect->SetActive(false);
    _lightEffect->tint = Light();
    _lightEffect->SetScale(IsGreat() ? 1.8f : 1.0f);
    _container->SetRotation(0);
    _container->JumpTo({});
    _container->SetScale(0.1f);
    engine::ScaleTo(*_container, {1, 1}, Unscaled{dealSeconds}, {.ease = EaseType::CubicEaseOut});
}

void GachaRewardUI::TurnCard() {
    GetGame().GetSound().PlayInterfaceSound("card_turn");  // once for each card, also when 35 turn in a row
    engine::ScaleTo(*_container, {0, 1.1f}, Unscaled{turnSeconds / 2}, {.ease = EaseType::CubicEaseIn}).Then([this] {
        _cover->SetActive(false);
        _reward->Owner().SetActive(true);
        _foil->SetActive(_rarity == RarityEnum::exotic);
        _newSign->SetActive(_isNew);
        _lightEffect->SetActive(true);
        _lightEffect->alpha = 1;
        engine::FadeTo(*_lightEffect, 0, Unscaled{lightSeconds}, {.ease = EaseType::CubicEaseIn});
        if (IsGreat()) _container->SetScale({0, 1.5f});
        engine::ScaleTo(*_container, {1, 1}, Unscaled{IsGreat() ? 2 * turnSeconds : turnSeconds / 2}, {.ease = EaseType::BackEaseOut});
    });
}

void GachaRewardUI::PlayAnim() { TurnCard(); }

void GachaRewardUI::PlayAnimRare() {
    _lightEffect->SetActive(true);
    _lightEffect->alpha = 0;
    engine::FadeTo(*_lightEffect, 0.8f, Unscaled{shakeSeconds});
    engine::Shake(*_container, {20, 20}, Unscaled{shakeSeconds}, 12).Then([this] { TurnCard(); });
}

// ---------------------------------------------------------------- the crate

Task<> SummonCrate::Pause(double seconds) { return WaitUnlessHurried(isHurried, seconds, *this); }

Task<> SummonCrate::FallAndOpen(engine::Color light) {
    const engine::Vec2 place = Owner().Position();
    _shut->SetActive(true);
    _open->SetActive(false);
    _burst->alpha = 0;
    _slats->tint = _burst->tint = light;
    Owner().JumpTo(place + engine::Vec2{0, height});
    engine::Tween fall = engine::MoveTo(Owner(), place, Unscaled{fallSeconds}, {.ease = EaseType::BounceEaseOut});
    co_await Pause(fallSeconds);
    fall.Complete();
    Sound::PlayUISound(Sound::AudioClipName::gacha);
    engine::Shake(Owner(), {8, 4}, Unscaled{openSeconds / 2});
    co_await Pause(openSeconds / 2);
    _shut->SetActive(false);
    _open->SetActive(true);
    engine::JumpTo(*_lid, _lid->Position() + engine::Vec2{420, -700}, 420, 1, Unscaled{0.7}, {.ease = EaseType::Linear});
    engine::RotateTo(*_lid, -260, Unscaled{0.7}, {.ease = EaseType::Linear});
    engine::FadeTo(*_lid, 0, Unscaled{0.7}, {.ease = EaseType::CubicEaseIn});
    engine::FadeTo(*_burst, 1, Unscaled{openSeconds / 2});
    co_await Pause(openSeconds / 2);
    engine::FadeTo(*_burst, 0.35f, Unscaled{1});
}

// ---------------------------------------------------------------- the page

Task<> ModalGachaShowReward::Open(GachaDataReward finds, bool inTutorial) {
    const engine::ScopedFlag coming(Service().IsShowReward);
    // A page that a tap opens is refused while another one comes or goes. One frame later this no longer counts as opened by the tap: the
    // finds are paid, and must be shown.
    co_await engine::NextFrame(engine::Game::Current().Forever());
    co_await UIService::OpenModalAsync(modal_gacha_show_rewards, {std::move(finds), inTutorial});
}

void ModalGachaShowReward::Created() {
    _itemViews.SetTemplate(*_itemViewUI);
    _usualColumns = _cards->columns;
    _normalGachaBtn->OnClick = [this] { OnClickedGacha(false); };
    _premiumGachaBtn->OnClick = [this] { OnClickedGacha(true); };
    _autoGachaBtn->onClick = [this] { OnClickedAuto(); };
    _stopAutoGacheBtn->onClick = [this] {
        _autoGacha = false;
        ShowButtons();
    };
    _onCloseBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    _hurryBtn->onClick = [this] { _isHurried = _crate->isHurried = true; };
}

Task<> ModalGachaShowReward::Initialize(Args args) {
    const auto finds = args.Or(0, GachaDataReward());
    _gachaType = finds.gachaType;
    _showHandTutorial = args.Or(1, false);
    _currencyUI->Initilize();
    ShowButtons();
    ShowRewards(finds.rewards, true).Forget();
    return {};
}

Task<> ModalGachaShowReward::WillPopExit(Args) {
    _autoGacha = false;
    return {};
}

void ModalGachaShowReward::ShowButtons() {
    _buttonAutoConainer->SetActive(_autoGacha);
    _buttonGachaContainer->SetActive(!_autoGacha);
    const auto& config = Service().GachaConfigData();
    _normalGachaBtn->SetData(config.GetPriceNormalGacha().GetPrice(), config.NumberOfGachaNormal(), Service().CanGachaNormal());
    _premiumGachaBtn->SetData(config.GetPricePremiumGacha().GetPrice(), config.NumberOfGachaPremium(), Service().CanGachaPremium());
    _autoGachaBtn->SetSprite(Service().CanGachaPremium());
}

Task<> ModalGachaShowReward::Pause(double seconds) { return WaitUnlessHurried(_isHurried, seconds, *this); }

// Turns the card of a great find: the page darkens, the card shakes, and then the whole page lights up in the colour
// of the find's rarity.
Task<> ModalGachaShowReward::TurnGreatCard(GachaRewardUI& card) {
    GetGame().GetSound().PlayInterfaceSound("great_find", {.fanfare = true});
    engine::FadeTo(*_hush, 1, Unscaled{card.shakeSeconds / 2});
    card.PlayAnimRare();
    co_await Pause(card.shakeSeconds + card.turnSeconds / 2);
    engine::FadeTo(*_hush, 0, Unscaled{0.3});
    _flash->tint = card.Light();
    _flash->alpha = 1;
    engine::FadeTo(*_flash, 0, Unscaled{0.45});
    engine::Shake(card.Owner().Parent() ? *card.Owner().Parent() : card.Owner(), {14, 10}, Unscaled{0.35});
    co_await Pause(_delayShowRareItem);
}

Task<> ModalGachaShowReward::ShowRewards(std::vector<GachaResourceData> finds, bool isFirst) {
    _isHurried = _crate->isHurried = false;
    _blockClick->SetActive(true);
    _tapToCloseObj->SetActive(false);
    _itemViews.Clear();
    if (isFirst) {
        RarityEnum best = RarityEnum::common;
        for (const GachaResourceData& find : finds) best = std::max(best, RarityOf(find));
        co_await engine::NextFrame(*this);
        co_await _crate->FallAndOpen(RarityService::GetColor(best));
    }
    const bool isFew = static_cast<int32_t>(finds.size()) <= few;
    _cards->columns = isFew ? columnsOfFewCards : _usualColumns;
    _cards->Owner().SetScale(isFew ? scaleOfFewCards : 1);
    for (const GachaResourceData& find : finds) _itemViews.Next().InitData(find);
    co_await Pause(0.2);
    // Several cards may turn in the same frame, because a frame can last longer than the time between two cards.
    const double step = waveSeconds / 35;
    double begun = GetGame().UnscaledNow();
    int turned = 0;
    for (const auto& card : _itemViews) {
        while (!_isHurried && GetGame().UnscaledNow() - begun < turned * step) co_await engine::NextFrame(*this);
        ++turned;
        if (!card->IsSpecial() || (_isHurried && !card->IsGreat())) {
            card->PlayAnim();
            continue;
        }
        const double stopped = GetGame().UnscaledNow();
        if (card->IsGreat()) {
            const bool wasHurried = std::exchange(_isHurried, false);  // an earlier tap must not skip a great find
            co_await TurnGreatCard(*card);
            _isHurried = _isHurried || wasHurried;
        } else {
            card->PlayAnimRare();
            Sound::PlayUISound(Sound::AudioClipName::congratulation, true);
            co_await Pause(_delayShowRareItem);
        }
        begun += GetGame().UnscaledNow() - stopped;
    }
    co_await engine::Delay(Unscaled{_delayShowFinish}, *this);
    _blockClick->SetActive(_autoGacha);
    _tapToCloseObj->SetActive(!_autoGacha);
    if (std::exchange(_showHandTutorial, false)) handTutorial->PointAt(*_tapToCloseObj, TutorialHandDirection::left_up);
}

void ModalGachaShowReward::OnClickedGacha(bool isPremium) {
    std::vector<GachaResourceData> finds;
    const ResultCode code = isPremium ? Service().GachaPremium(_gachaType, finds) : Service().GachaNormal(_gachaType, finds);
    if (!code.IsSuccess()) return UIService::ShowLogicCodePopup(code.LogicCode);
    ShowButtons();
    ShowRewards(std::move(finds), false).Forget();
}

void ModalGachaShowReward::OnClickedAuto() {
    if (!_isAutoDone) return;
    if (Service().CanGachaPremium()) AutoGacha().Forget();
    else UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::NOT_ENOUGH_RESOURCES));
}

// Summons again and again until the gems are gone, the player stops it or the page closes.
Task<> ModalGachaShowReward::AutoGacha() {
    _autoGacha = true;
    _isAutoDone = false;
    for (std::vector<GachaResourceData> finds; _autoGacha && Service().GachaPremium(_gachaType, finds).IsSuccess();) {
        ShowButtons();
        co_await ShowRewards(finds, false);
        if (_autoGacha) co_await engine::Delay(Unscaled{_delayShowFinish}, *this);
    }
    _autoGacha = false;
    _isAutoDone = true;
    ShowButtons();
    _blockClick->SetActive(false);
    _tapToCloseObj->SetActive(true);
}
