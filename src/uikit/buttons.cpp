#include "uikit/buttons.h"

#include "analytics/trackers.h"
#include "engine/format.h"
#include "engine/sound.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "uikit/ads_service.h"
#include "uikit/texts.h"

using engine::Color, engine::Scaled, engine::Unscaled, engine::Vec2;

// ---------------------------------------------------------------- the family

void BaseButtonUI::Created() {
    greyWhenDisabled = false;  // a disabled button shows `disableSprite` instead
    Button::Created();
    if (const Image* image = TargetImage()) _normalSprite = image->sprite;
    if (disableSprite.empty()) disableSprite = _normalSprite;
    if (_buttonNameTxt && !text.empty()) _buttonNameTxt->Set(text);
    if (!interactable) SetSprite(false);
}

void BaseButtonUI::SetInteractable(bool value, bool changeSprite, bool changeColor) {
    interactable = value;
    if (changeSprite) SetSprite(value);
    if (Image* image = TargetImage(); image && changeColor)
        image->color = value ? Color() : Color{200 / 255.f, 200 / 255.f, 200 / 255.f, 150 / 255.f};
}

void BaseButtonUI::SetData(const std::string& buttonName, bool canInteract) {
    SetButtonName(buttonName);
    SetInteractable(canInteract, true, false);
}

void BaseButtonUI::SetButtonName(const std::string& buttonName) {
    if (_buttonNameTxt) _buttonNameTxt->Set(buttonName);
}

void BaseButtonUI::SetNoti(bool value) {
    if (_noti) _noti->SetActive(value);
}

void BaseButtonUI::SetSprite(bool usual) {
    if (Image* image = TargetImage()) image->SetSprite(usual ? _normalSprite : disableSprite);
}

void ExpandButtonUI::Initialize(bool expand, Action callback) {
    SetIconExpand(expand);
    _callback = std::move(callback);
}

void ExpandButtonUI::SetIconExpand(bool expand) {
    _iconExpand->SetActive(!expand);
    _iconUnExpand->SetActive(expand);
}

void ExpandButtonUI::OnClickBtn() {
    const Action callback = _callback;
    if (CanBeClicked() && callback) callback();
    BaseButtonUI::OnClickBtn();
}

void AdsButtonUI::Created() {
    BaseButtonUI::Created();
    Sub(this, MessageId::remove_ads_add_more, [this](const Message&) { SetIconAd(); });
}

void AdsButtonUI::SetIconAd() {
    const bool removed = PlayerService::Of<AdsService>().CanActiveRemoveAd();
    if (iconAd) iconAd->SetActive(!removed);
    if (objDisplay) objDisplay->SetActive(removed);
}

void AdsButtonUI::SetData(const AdLimit& ads, bool canWatchAd) {
    if (_processTxt) _processTxt->Set(engine::Format("{0}/{1}", {ads.Left(), ads.MaxPerDay()}));
    SetInteractable(canWatchAd, true, false);
}

void AdsButtonRemainUI::SetData(const AdLimit& ads, Action onFinish) {
    SetInteractable(ads.Check().IsSuccess(), true, false);
    if (_processTxt) _processTxt->Set(LocalizeService::GetLocalizedString("spin"));
    const bool coolsDown = ads.IsCoolingDown();
    _timeRemainUI->Owner().SetActive(coolsDown);
    if (_processTxt) _processTxt->Owner().SetActive(!coolsDown);
    if (coolsDown) _timeRemainUI->SetData(ads.TimeLeft(), std::move(onFinish));
}

// Shows how many pulls one press makes.
void BaseGachaButtonUI::SetNumberOfGacha(int numberOfGacha) {
    _numberOfGacha->Set(LocalizeService::GetLocalizedString("summon_x", {numberOfGacha}));
}

void QuestButtonUI::SetData(bool isClaimable, Action whenClicked) {
    SetInteractable(isClaimable, true, false);
    _onClick = std::move(whenClicked);
}

void QuestButtonUI::OnClickBtn() {
    if (!CanBeClicked()) return;
    const Action then = _onClick;
    BaseButtonUI::OnClickBtn();
    if (then) then();
}

void OpenModalButtonUI::Created() {
    BaseButtonUI::Created();
    onClick = [this] { OpenModal(); };
}

// ---------------------------------------------------------------- prices

static const Color kEnoughColor, kNotEnoughColor = Color::FromHex(0xffa7a0);  // a red that can be read on a button

void SpentButtonUI::Created() {
    BaseButtonUI::Created();
    if (_moneyIcon && !money.empty()) _moneyIcon->SetSprite("icon_currency/" + money);
}

void SpentButtonUI::SetMoneyIcon(MoneyType moneyType) {
    if (_moneyIcon) _moneyIcon->SetSprite(LoadSpriteService::LoadCurrencyIcon(moneyType));
}

void SpentButtonUI::SetData(const std::string& quantity, bool canInteractable, bool changeColor) {
    _quantity->Set(quantity);
    _quantity->color = changeColor ? kNotEnoughColor : kEnoughColor;
    SetSprite(canInteractable);
}

void SpentButtonUI::SetSecondData(int quantity, bool canInteractable, bool changeColor) {
    if (_secondQuantity) {
        _secondQuantity->Set(std::to_string(quantity));
        _secondQuantity->color = changeColor ? kNotEnoughColor : kEnoughColor;
    }
    SetSprite(canInteractable);
}

void SpentButtonUI::ShowMoneys(bool showFirst, bool showSecond) {
    if (goFirst) goFirst->SetActive(showFirst);
    if (goSecond) goSecond->SetActive(showSecond);
}

void SpentButtonUI::SetMoneyAndCost(const BigNumber& currentQuantity, const BigNumber& cost, bool canInteractable) {
    SetTextCost(*_quantity, currentQuantity, cost);
    SetSprite(canInteractable);
}

void SpentButtonUI::SetSecondMoneyAndCost(const BigNumber& currentQuantity, const BigNumber& cost, bool canInteractable) {
    if (_secondQuantity) SetTextCost(*_secondQuantity, currentQuantity, cost);
    SetSprite(canInteractable);
}

// ---------------------------------------------------------------- holding

void ButtonHold::Press() {
    if (!IsActive() || !interactable) return;
    ShowPress();
    const Action answer = onClick;
    if (answer) answer();
}

void ButtonHold::ShowPress() {
    if (!useAnimation) return;
    if (!_clipPlayer) _clipPlayer = Owner().Add<engine::ClipPlayer>();
    _clipPlayer->Play(clickClip);
}

void ButtonHold::StartHolding() { PressWhileHeld().Forget(); }
void ButtonHold::StopHolding() { _holdLife.End(); }

Task<> ButtonHold::PressWhileHeld() {
    constexpr double kFirstPress = 0.1, kSecondPress = 0.5, kInterval = 0.05;
    engine::Life& life = _holdLife.Restart();
    const Ref<ButtonHold> self = this;  // a press may close the view
    co_await engine::NextFrame(life);   // the present frame may cover time before the press, so the hold begins with the next one
    double due = GetGame().ScaledNow() + kSecondPress;
    co_await engine::Delay(engine::Unscaled{kFirstPress}, life);
    MakeFirstPress();
    while (self && IsPressing()) {
        co_await engine::Delay(Scaled{due - GetGame().ScaledNow()}, life);
        // Catches up on the presses that were due during a long frame, so that the rate does not depend on the frame rate.
        for (; self && IsPressing() && !life.IsOver() && due <= GetGame().ScaledNow() + 1e-6; due += kInterval) Press();
    }
}

// Runs onClick for the first press of a hold, once. OnDown has already shown the press (ShowPress), so nothing is drawn or played here.
void ButtonHold::MakeFirstPress() {
    if (std::exchange(_isFirstPressMade, true) || !IsActive() || !interactable) return;
    const Action answer = onClick;
    if (answer) answer();
}

void ButtonHold::OnDown(const engine::PointerEvent&) {
    if (!interactable) return;
    _isPointerDown = true;
    _isFirstPressMade = false;
    ShowPress();
    StartHolding();
}

void ButtonHold::OnUp(const engine::PointerEvent&) {
    const Ref<ButtonHold> self = this;
    if (_isPointerDown) MakeFirstPress();
    if (self) OnCancelled();
}

void ButtonHold::OnDrag(const engine::PointerEvent& e) {
    if (!Hits(Owner().WorldPlace().Inverse() * e.position)) OnCancelled();
}

void ButtonHold::OnCancelled() {
    StopHolding();
    if (!std::exchange(_isPointerDown, false) || !std::exchange(_isFirstPressMade, false)) return;
    // Also called when the finger slides off or the button is hidden, so that the caller can save what the presses changed.
    const Action answer = onPointerUp;
    if (answer) answer();
}

void SpentButtonHoldUI::Created() {
    if (const Image* image = Owner().Get<Image>()) _normalSprite = image->sprite;
    if (disableSprite.empty()) disableSprite = _normalSprite;
}

// Shows the price. Once it cannot be paid, a hold ends: money that comes in afterwards is only spent after another press.
void SpentButtonHoldUI::SetData(const std::string& quantity, bool canInteract) {
    if (!canInteract) StopHolding();
    _quantity->Set(quantity);
    _quantity->color = canInteract ? kEnoughColor : kNotEnoughColor;
    SetSprite(canInteract);
}

void SpentButtonHoldUI::SetSprite(bool canInteract) {
    if (Image* image = Owner().Get<Image>()) image->SetSprite(canInteract ? _normalSprite : disableSprite);
}

// ---------------------------------------------------------------- ways through the game

void ButtonSheetUI::SetOnClick(std::function<void(ButtonSheetUI&)> whenClicked) {
    onClick = [this, whenClicked = std::move(whenClicked)] { whenClicked(*this); };
}

void MenuButtonUI::SetOnClick(std::function<void(MenuButtonUI&)> whenClicked) {
    clickBtn->onClick = [this, whenClicked = std::move(whenClicked)] {
        const enum SheetType type = sheetType;
        whenClicked(*this);
        static constexpr struct {
            enum SheetType type;
            const char* name;
        } kTracked[] = {{SheetType::sheet_hero, "hero"}, {SheetType::sheet_skill, "skill_galery"}, {SheetType::sheet_pet, "pets"},
            {SheetType::sheet_dungeon, "dungeon"}, {SheetType::sheet_shop, "shop"}, {SheetType::sheet_expedition, "tower"}};
        for (const auto& tracked : kTracked)
            if (tracked.type == type) FirebaseButtonClickTracker::LogButtonClick("main_menu", tracked.name);
    };
}

void MenuButtonUI::SetStateButton(bool active) {
    nonClickObj->SetActive(!active);
    onClickObj->SetActive(active);
}

void CloseActivityButtonUI::Created() {
    Button::Created();
    onClick = [this] { UIService::CloseActivityAsync(std::string(EnumName(activityType))); };
}

void CloseModalButtonUI::Created() {
    Button::Created();
    onClick = [this] { UIService::CloseModal(Owner(), playAnimClose); };
}

void SwitchButtonUI::Created() {
    _handlePosition = _handle->Owner().Position();
    ShowValue(on, 0);
    onChange = [this](bool value) {
        ShowValue(value, duration);
        engine::SoundPlayer& player = GetGame().GetSound();
        const auto heard = OnValueChange;
        if (heard) heard(value);
        player.PlayInterfaceSound("button_click");
    };
}

void SwitchButtonUI::Initialize(bool value) {
    on = value;
    ShowValue(value, 0);
}

void SwitchButtonUI::ShowValue(bool value, float seconds) {
    _tween.Stop();
    _tween = engine::MoveTo(_handle->Owner(), value ? -_handlePosition : _handlePosition, Unscaled{seconds});
    _tween.Then([this, value] {
        _handle->SetSprite(value ? onSprite : offSprite);
        if (Image* track = Owner().Get<Image>(); track && !onTrack.empty()) track->SetSprite(value ? onTrack : offTrack);
    });
}
