#pragma once
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "uikit/unlock_feature_config_data.h"

// Features open at their stage although the game has no page for them yet: for tests of what stands behind a page.
inline void OpenWithoutPages() {
    auto& table = const_cast<UnlockFeature::UnlockFeatureConfigData&>(
        Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<UnlockFeature::UnlockFeatureConfigData>());
    for (auto& [type, row] : table.unlockFeatureMap) row.page.clear();
}
