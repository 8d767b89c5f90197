#include "start/activity_force_update.h"

#include "foundation/ui/clickable_text.h"
#include "playerdata/remote_config.h"

Task<> ActivityForceUpdate::Initialize(Args args) {
    const ForceUpdateData versions = args.Or(0, ForceUpdateData());
    _buttonYes->onClick = [this] { OpenWebAddress(storeLink); };
    _oldVersion->Set(versions.oldVersion);
    _newVersion->Set(versions.newVersion);
    return {};
}
