#include "home/mainmenu/ui_stat_row_element.h"

#include <algorithm>

#include "economy/money_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/preferences.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/ui/ui_service.h"

void UiStatRowElement::Created() {
    _costColor = upgradeCostTxt->color;
    upgradeBtn->onClick = [this] { OnClickUpgrade(); };
    upgradeBtn->onPointerUp = [this] { OnEndHold(); };
    Sub(this, MessageId::effect_passive_changed, [this](const Message&) { LoadChangeInfo(); });
    Sub(this, MessageId::hero_change, [this](const Message&) { LoadChangeInfo(); });
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::gold) LoadNotUpgradeBtn();
    });
}

Task<> UiStatRowElement::Initialize(StatRowModel* model) {
    _model = model;
    _model->RegisterEvent([row = Ref<UiStatRowElement>(this)] {
        if (row) row->LoadChangeInfo();
    });
    _service = &PlayerService::Of<PlayerStatsService>();
    _configData = &_service->GetHeroUpgradeStatsCsv(_model->EnhanceStatType);
    _parentStatType = StatHelper::GetParentStatType(_model->EnhanceStatType);
    LoadUnChangeInfo();
    CheckUnlockStat();
    LoadChangeInfo();
    upgradeBtn->StopHolding();
    _numberUpgrade = 0;
    _levelAdd = 1;
    RegisterEnhanceEvent();
    return {};
}

void UiStatRowElement::LoadUnChangeInfo() {
    const std::string_view name = EnumName(_model->EnhanceStatType);
    std::string key(name);
    std::ranges::transform(key, key.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
    statIconImg->SetSprite(LoadSpriteService::LoadStatIcon(_model->EnhanceStatType));
    statNameTxt->Set(LocalizeService::GetLocalizedString(key));
    // A player who bought more levels in an older version, which had more, keeps them: his level is then shown as the maximum.
    const int most = std::max(_configData->maxLevel, _service->GetEnhanceStatLevel(_model->EnhanceStatType));
    maxLevelTxt->Set(LocalizeService::GetLocalizedString("max_x", {most}));
}

void UiStatRowElement::LoadChangeInfo() {
    if (!_model) return;
    statValueTxt->Set(_service->GetValueText(_parentStatType));
    levelTxt->Set(LocalizeService::GetLocalizedString("lv_x", {_service->GetEnhanceStatLevel(_model->EnhanceStatType)}));
    _currentCost = _service->GetCostEnhance(_model->EnhanceStatType);
    upgradeCostTxt->Set(_currentCost.GetValueTextInNormal(false));
    LoadNotUpgradeBtn();
    CheckMaxLevel();
}

void UiStatRowElement::LoadNotUpgradeBtn() {
    if (!_model) return;
    const bool enough = PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::gold, _currentCost);
    targetGraphic->SetSprite(enough ? normalSprite : disableSprite);
    upgradeCostTxt->color = enough ? _costColor : poorColor;
}

void UiStatRowElement::CheckMaxLevel() { maxBtn->SetActive(_service->IsMaxLevel(_model->EnhanceStatType)); }

// ---------------------------------------------------------------- locked until another line has come far enough

void UiStatRowElement::CheckUnlockStat() {
    lockObj->SetActive(!_model->IsUnlock);
    if (_model->IsUnlock || _configData->enhanceStatTypeUnlock == ::EnhanceStatType::NONE) return;
    unlockRequireTxt->Set(
        LocalizeService::GetLocalizedString(fmt::format("required_{}_reach_level", EnumName(_configData->enhanceStatTypeUnlock))));
}

void UiStatRowElement::RegisterEnhanceEvent() {
    _unlockSubscription.Unsubscribe();
    if (_model->IsMax || _model->IsUnlock) return;
    _unlockSubscription = Sub(
        this, MessageId::player_stat_enhance_success, [this](const Message& m) { OnStatEnhanceSuccess(m.As<PlayerStatEnhanceMessage>()); });
}

void UiStatRowElement::OnStatEnhanceSuccess(const PlayerStatEnhanceMessage& message) {
    if (message.StatType != _configData->enhanceStatTypeUnlock ||
        _service->GetEnhanceStatLevel(message.StatType) < _configData->levelUnlock)
        return;
    _service->UnlockNewEnhanceStat(_model->EnhanceStatType);
    _model->UpdateModel(*_service);
    _unlockSubscription.Unsubscribe();
    CheckUnlockStat();
    LoadChangeInfo();
}

// ---------------------------------------------------------------- buying

void UiStatRowElement::Pulse(Object& what) {
    engine::StopTweens(what);
    what.SetScale(1);
    engine::ScaleTo(what, {1.25f, 1.25f}, engine::Unscaled{0.1}, {.ease = engine::EaseType::Linear, .loops = 2, .backAndForth = true});
}

void UiStatRowElement::OnClickUpgrade() {
    if (!_model || !_model->IsUnlock || !PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::gold, _currentCost)) return;
    highLightObj->SetActive(false);  // so that its animation begins anew
    highLightObj->SetActive(true);
    Pulse(statIconImg->Owner());
    Pulse(statValueTxt->Owner());
    int levels = 0;
    if (_service->OnStatEnhance(_model->EnhanceStatType, _configData->maxLevel, _levelAdd, levels)) {
        LoadChangeInfo();
        _numberUpgrade += levels;
        if (_numberUpgrade >= 1000) _levelAdd = 20;
        else if (_numberUpgrade >= 100) _levelAdd = 10;
        UIService::ShowToastPowerChange(_service->Power);
    }
    Sound::PlayUISound(AudioClipName::enhance_stat);
}

// Tells a player who taps again and again that he can hold the button, as nothing on the screen says so: once per run of the game, until he
// has held one.
void UiStatRowElement::ShowHoldButtonHint() const {
    // How often the player has bought a single level although there was gold for the next.
    struct SingleTapCount {
        int single = 0;
    };
    constexpr const char* kHasHeld = "has_held_a_button";
    constexpr int kPatience = 6;
    if (DevicePreferences().GetInt(kHasHeld)) return;
    if (_numberUpgrade > 1) return DevicePreferences().Set(kHasHeld, 1);
    const bool couldGoOn = _numberUpgrade == 1 && PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::gold, _currentCost);
    if (couldGoOn && ++Singleton::Of<SingleTapCount>().single == kPatience)
        UIService::ShowToastNotification(LocalizeService::GetLocalizedString("hold_to_go_on"));
}

void UiStatRowElement::OnEndHold() {
    ShowHoldButtonHint();
    if (_service) UIService::ShowToastPowerChange(_service->Power);
    _numberUpgrade = 0;
    _levelAdd = 1;
}
