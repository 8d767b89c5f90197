#include "foundation/register.h"

#include "engine/templates.h"
#include "foundation/api_utils_config.h"
#include "foundation/hide_me.h"
#include "foundation/load_resource_service.h"
#include "foundation/log_viewer.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/sprite_lookup_data.h"
#include "foundation/time_update_service.h"
#include "foundation/ui/clickable_text.h"
#include "foundation/ui/entrance.h"
#include "foundation/ui/helpers.h"
#include "foundation/ui/ui_service.h"
#include "foundation/web_pages_config_data.h"

void RegisterFoundation(engine::Game& game) {
    engine::Templates& templates = game.GetTemplates();
    templates.Register<TimeUpdateService>();
    templates.Register<PoolService>();
    templates.Register<LogViewer>();
    templates.Register<ClickableText>();
    templates.Register<ClickableTextHyperLink>();
    templates.Register<DisableMe>();
    templates.Register<HideMe>();
    templates.Register<SortLayer>();
    templates.Register<Entrance>();
    RegisterNavigator(game);
    Singleton::Of<LoadResourceService>().AddTableToPreload<TimeManager::ApiUtilsConfig>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<Utils::SpriteLookupData>();
    Singleton::Of<LoadResourceService>().AddTableToPreload<Setting::WebPagesConfigData>();
    Sound::RegisterSound(game);
}
