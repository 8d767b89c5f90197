#include "home/setting/register.h"

#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "home/setting/banned_word_config_data.h"
#include "home/setting/modal_setting.h"
#include "home/setting/setting_service.h"
#include "playerdata/start/start_game.h"

template <class... Components>
static void RegisterAll(engine::Templates& templates) { (templates.Register<Components>(), ...); }

void RegisterSetting(engine::Game& game) {
    RegisterAll<ModalSetting, SheetSetting, SheetMyInfo, ModalRename, PlayerIdUI, RemoveAdUI>(game.GetTemplates());
    PlayerSaveLoadService::Slot<PlayerSettingCollection>("player_setting");
    Singleton::Of<LoadResourceService>().AddPreload<Setting::BannedWordConfigData>();
    StartGame::At(StartMoment::MainMenu, []() -> engine::Task<> {
        PlayerService::Of<SettingService>().ApplySound();
        return {};
    });
}
