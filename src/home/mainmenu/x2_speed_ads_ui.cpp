#include "home/mainmenu/x2_speed_ads_ui.h"

#include "foundation/ui/ui_service.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"

void X2SpeedAdsUI::Created() {
    button->onClick = [this] { OnClick(); };
    Sub(this, MessageId::unlock_feature_has_new_unlocked, [this](const Message&) { Refresh(); });
    Sub(this, MessageId::remove_ads_add_more, [this](const Message&) { Refresh(); });
}

void X2SpeedAdsUI::Refresh() {
    const bool open = FeatureGate::IsOpen(FeatureType::x2_speed);
    lockObj->SetActive(!open);
    adObj->SetActive(open && !PlayerService::Of<AdsService>().CanActiveRemoveAd());
}

void X2SpeedAdsUI::OnClick() {
    if (!FeatureGate::Passes(FeatureType::x2_speed)) return;
    PlayerService::Of<AdsService>().ShowAd([](bool) {}, AdPlacementType::x2_speed, "");
}
