#pragma once
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "uikit/unlock_feature_config_data.h"

// Lets features open at their stage even if the game has no page for them yet. For tests of services that work without their page.
inline void IgnoreMissingFeaturePages() {
    auto& table = const_cast<UnlockFeature::UnlockFeatureConfigData&>(
        Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<UnlockFeature::UnlockFeatureConfigData>());
    for (auto& [type, row] : table.unlockFeatureMap) row.page.clear();
}
