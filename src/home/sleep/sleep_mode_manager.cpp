#include "home/sleep/sleep_mode_manager.h"

#include "battle/gameplay_mode_controller.h"
#include "engine/input.h"
#include "foundation/load_resource_service.h"
#include "foundation/messages.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "home/sleep/sleep_mode_config_data.h"

void SleepModeManager::Initialize(bool autoSleepMode) {
    _timeSleep = static_cast<float>(Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<SleepMode::SleepModeConfigData>().TimeSleep);
    _autoSleepMode = autoSleepMode && _timeSleep > 0;
    _isSleeping = false;
    if (std::exchange(_isSubscribed, true)) return;  // subscribed already: this runs again when another save is loaded
    Sub(this, MessageId::sleep_mode_on_close, [this](const Message&) { Wake(); });
    Sub(this, MessageId::on_change_setting_auto_sleep_mode, [this](const Message& m) {
        Wake();
        _autoSleepMode = m.As<bool>() && _timeSleep > 0;
    });
}

void SleepModeManager::Wake() {
    _isSleeping = false;
    _timeCount = 0;
}

// Opens the campaign, in which the hero earns gold all night, unless he is fighting already: there, or for the prize of another mode. Waits
// 3 s first, so that the last fight can pay its rewards. An unfinished climb of the Ring Maker's Tower can be continued after the sleep mode.
void SleepModeManager::ReturnToCampaign() {
    constexpr float kSettles = 3;
    auto& modes = Singleton::Of<GameplayModeController>();
    const bool isFighting =
        !modes.currentModeActive || modes.currentModeActive->gameplayMode == GameplayMode::campaign || modes.IsFightingForPrize();
    _timeCount = isFighting ? 0 : _timeCount + GetGame().ScaledFrameSeconds();
    if (_timeCount < kSettles) return;
    _timeCount = 0;
    UIService::CloseAllModals();
    modes.OpenGameplayMode(GameplayMode::campaign);
}

void SleepModeManager::EnterSleepMode() {
    UIService::OpenActivitySleepMode().Forget();
    _isSleeping = true;
    _timeCount = 0;
}

void SleepModeManager::Frame(float) {
    if (_isSleeping) return ReturnToCampaign();
    if (!_autoSleepMode) return;
    _timeCount += GetGame().ScaledFrameSeconds();
    if (_timeCount >= _timeSleep) EnterSleepMode();
    if (GetGame().GetInput().IsTouched()) _timeCount = 0;
}
