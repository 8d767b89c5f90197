#include "playerdata/register.h"

#include "engine/templates.h"
#include "home/loading_bar.h"
#include "playerdata/start/activity_start_game.h"
#include "playerdata/start/ui_controller.h"

void RegisterPlayerData(engine::Game& game) {
    engine::Templates& templates = game.GetTemplates();
    templates.Register<Initialize>();
    templates.Register<UIController>();
    templates.Register<LoadingBar>();
    templates.Register<ActivityStartGame>();
}
