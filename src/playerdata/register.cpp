#include "playerdata/register.h"

#include "engine/templates.h"
#include "home/loading_bar.h"
#include "playerdata/account/activity_select_data_conflict.h"
#include "playerdata/account/modal_account.h"
#include "playerdata/activity_force_update.h"
#include "playerdata/modal_select_language.h"
#include "playerdata/start/activity_reload_game.h"
#include "playerdata/start/activity_start_game.h"
#include "playerdata/start/ui_controller.h"

void RegisterPlayerData(engine::Game& game) {
    engine::Templates& templates = game.GetTemplates();
    templates.Register<Initialize>();
    templates.Register<UIController>();
    templates.Register<LoadingBar>();
    templates.Register<SplashArt>();
    templates.Register<ActivityStartGame>();
    templates.Register<ActivityReloadGame>();
    templates.Register<ActivityForceUpdate>();
    templates.Register<ModalAccount>();
    templates.Register<ModalLogin>();
    templates.Register<SelectDataElement>();
    templates.Register<ActivitySelectDataConflict>();
    templates.Register<LanguageSelectElement>();
    templates.Register<ModalSelectLanguage>();
}
