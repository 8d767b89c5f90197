#include "start/register.h"

#include "engine/templates.h"
#include "start/account/activity_select_data_conflict.h"
#include "start/account/modal_account.h"
#include "start/activity_force_update.h"
#include "start/activity_reload_game.h"
#include "start/activity_start_game.h"
#include "start/modal_select_language.h"
#include "start/ui_controller.h"

void RegisterStart(engine::Game& game) {
    engine::Templates& templates = game.GetTemplates();
    templates.Register<Initialize>();
    templates.Register<UIController>();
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
