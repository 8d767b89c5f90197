#include "home/setting/register.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "home/setting/banned_word_config_data.h"
#include "home/setting/modal_setting.h"
#include "home/sleep/activity_sleep_mode.h"
#include "home/sleep/sleep_mode_config_data.h"
#include "home/sleep/sleep_mode_manager.h"
#include "playerdata/setting_service.h"
#include "start/start_game.h"

void RegisterSetting(engine::Game& game) {
    game.GetTemplates()
        .Register<ModalSetting, SheetSetting, SheetMyInfo, ModalMyInfo, ModalRename, PlayerIdUI, RemoveAdUI, SleepModeManager, SliderUnlock,
            SlideToUnlock, SleepModeBattery, StillNight, ActivitySleepMode>();
    PlayerSaveLoadService::Slot<PlayerSettingCollection>("player_setting");
    Singleton::Of<LoadResourceService>().AddTableToPreload<Setting::BannedWordConfigData>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<SleepMode::SleepModeConfigData>();
    StartGame::At(StartMoment::MainMenu, []() -> engine::Task<> {
        auto& settings = PlayerService::Of<SettingService>();
        SingleBehaviour::Of<SleepModeManager>(SingleBehaviour::Lifetime::EveryScenes).Initialize(settings.IsEnableAutoSleepMode());
        settings.ApplySound();
        return {};
    });
}
