#include "start/activity_force_update.h"

#include "foundation/load_resource_service.h"
#include "foundation/ui/clickable_text.h"
#include "foundation/web_pages_config_data.h"
#include "playerdata/remote_config.h"

Task<> ActivityForceUpdate::Initialize(Args args) {
    const ForceUpdateData versions = args.Or(0, ForceUpdateData());
    const std::string& store = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Setting::WebPagesConfigData>().store;
    _buttonYes->onClick = [store] { OpenWebAddress(store); };
    _buttonYes->Owner().SetActive(!store.empty());
    _oldVersion->Set(versions.oldVersion);
    _newVersion->Set(versions.newVersion);
    return {};
}
