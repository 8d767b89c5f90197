#include "home/setting/modal_setting.h"

#include "analytics/trackers.h"
#include "campaign/campaign_helper.h"
#include "campaign/campaign_service.h"
#include "economy/player_stats_service.h"
#include "foundation/application.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "foundation/ui/clickable_text.h"
#include "foundation/web_pages_config_data.h"
#include "heroes/roster/hero_looks.h"
#include "home/setting/banned_word_config_data.h"
#include "home/sleep/sleep_mode_manager.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/remote_config.h"
#include "playerdata/setting_service.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_account, modal_select_language, modal_coupon, modal_rename;

namespace {

SettingService& Settings() { return PlayerService::Of<SettingService>(); }
PlayerAuthService& Auth() { return PlayerService::Of<PlayerAuthService>(); }
const Setting::WebPagesConfigData& WebPages() { return Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Setting::WebPagesConfigData>(); }

}  // namespace

// ---------------------------------------------------------------- the frame

Task<> ModalSetting::Initialize(Args) {
    Sub(this, MessageId::on_binding_success, [this](const Message&) { playerIdUI->LoadUI(); });
    playerIdUI->LoadUI();
    co_await sheetController->Initialize(true);
    sheetController->GoToFirstSheet();
}

// ---------------------------------------------------------------- switches and ways

Task<> SheetSetting::Initialize(Args) {
    _bmgBtn->Initialize(Settings().IsEnableBmg());
    _soundEffectBtn->Initialize(Settings().IsEnableSoundEffect());
    _autoSleepBtn->Initialize(Settings().IsEnableAutoSleepMode());
    _bmgBtn->OnValueChange = [](bool on) { Settings().ChangeBmg(on); };
    _soundEffectBtn->OnValueChange = [](bool on) { Settings().ChangeSoundEffect(on); };
    _autoSleepBtn->OnValueChange = [](bool on) { Settings().ChangeAutoSleep(on); };

    _accountBtn->onClick = [] { FeatureGate::OpenModal(modal_account); };
    _languageBtn->onClick = [] {
        FirebaseButtonClickTracker::LogButtonClick("setting", "language");
        FeatureGate::OpenModal(modal_select_language);
    };
    _couponBtn->onClick = [] { FeatureGate::OpenModal(modal_coupon); };
    _policyBtn->onClick = [] { OpenWebAddress(WebPages().policy); };
    _supportBtn->onClick = [this] { OnClickSupport(); };
    _enterSleepModeBtn->onClick = [] { SingleBehaviour::Of<SleepModeManager>().EnterSleepMode(); };

    const bool hidesCoupon = FirebaseRemoteConfig::GetStringValue("version_disable_coupon") == Application::Version;
    _couponBtn->Owner().SetActive(!hidesCoupon);
    _policyBtn->Owner().SetActive(!WebPages().policy.empty());
    _supportBtn->Owner().SetActive(!WebPages().support.empty());
    supportReward->SetActive(!Auth().IsGetSupportGift());
    HideTutorialHand();
    return {};
}

void SheetSetting::OnClickSupport() {
    if (!Auth().IsGetSupportGift()) {
        Auth().GetSupportGift();
        supportReward->SetActive(false);
    }
    OpenWebAddress(WebPages().support);
}

void SheetSetting::ShowTutorialAccount() { handTutorial->PointAt(_accountBtn->Owner(), TutorialHandDirection::right_up); }

// ---------------------------------------------------------------- the player's card

Task<> SheetMyInfo::Initialize(Args) {
    auto& heroes = PlayerService::Of<HeroService>();
    renameBtn->onClick = [] { UIService::OpenModal(modal_rename); };
    Sub(this, MessageId::on_rename, [this](const Message&) { LoadName(); });
    HeroLooks::ShowFigure(*heroSpine, heroes.GetHeroUsing());
    LoadName();
    heroOwned->Set(fmt::format("{}/{}", heroes.GetHeroOwnedCount(), heroes.GetMaxHeroCount()));
    discoveredRelic->Set(Asked().relicsDiscovered.AnswerOr("0"));
    clearedTowerFloor->Set(std::to_string(Asked().miniGameFloor()));
    dungeonTraitLevel->Set(std::to_string(Asked().traitDungeonLevel.AnswerOr(1)));
    power->Set(PlayerService::Of<PlayerStatsService>().Power.GetValueTextInNormal());
    removeAdUI->SetTimeRemain();
    currentStage->Set(CampaignHelper::GetLocalizeStage(PlayerService::Of<CampaignService>().GetCurrentStage()));
    return {};
}

void SheetMyInfo::LoadName() {
    playerName->Set(Auth().GetPlayerName());
    totalLevel->Set(std::to_string(PlayerService::Of<HeroService>().GetTotalHeroLevel()));
}

Task<> ModalMyInfo::Initialize(Args args) {
    playerIdUI->LoadUI();
    return info->Initialize(args);
}

// ---------------------------------------------------------------- another name

void ModalRename::Created() {
    renameBtn->onClick = [this] {
        const auto& banned = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Setting::BannedWordConfigData>();
        const Ref<ModalRename> self = this;
        Auth().OnRename(_price, inputField->Get(), banned.bannedWords, [self](const ResultCode& result) {
            UIService::ShowLogicCodePopup(result.LogicCode);
            if (self && result.IsSuccess()) self->OnRenamed();
        });
    };
}

Task<> ModalRename::Initialize(Args) {
    SetPriceRename();
    inputField->Set("");
    return {};
}

void ModalRename::OnRenamed() {
    SetPriceRename();
    inputField->Set("");
}

void ModalRename::SetPriceRename() {
    const bool isFree = !Auth().IsRename();
    _price = BigNumber(UnitType::normal, isFree ? 0 : PRICE_RENAME);
    priceRename->Set(isFree ? LocalizeService::GetLocalizedString("daily_pack_free_name") : std::to_string(PRICE_RENAME));
    const bool isEnough = PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::gem, _price);
    priceRename->color = isEnough ? enoughColor : poorColor;
    renameBtn->SetSprite(isEnough);
}
