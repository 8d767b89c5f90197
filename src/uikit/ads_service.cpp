#include "uikit/ads_service.h"

#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"

void AdsService::ShowAd(const std::function<void(bool isWatched)>& callback, AdPlacementType, std::string_view) {
    UIService::ShowToastNotification(LocalizeService::GetLocalizedString("no_ad_now"));
    callback(false);
}
