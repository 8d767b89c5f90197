#include "home/mainmenu/x2_speed_ads_ui.h"

#include "foundation/localize_service.h"
#include "foundation/time_service.h"
#include "foundation/ui/ui_service.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"
#include "uikit/tutorial_service.h"

static AdsService& Service() { return PlayerService::Of<AdsService>(); }

void X2SpeedAdsUI::Created() {
    x2SpeedAdsBtn->onClick = [this] { OnClickAd(); };
    x2SpeedRemoveAdBtn->onClick = [this] { ToggleDoubleSpeed(); };
    for (const MessageId change : {MessageId::unlock_feature_has_new_unlocked, MessageId::campaign_stage_change,
             MessageId::ads_x2_speed_change, MessageId::remove_ads_add_more, MessageId::remove_ads_end})
        Sub(this, change, [this](const Message&) { Refresh(); });
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void X2SpeedAdsUI::Refresh() {
    const bool hasRemovedAds = Service().CanActiveRemoveAd(), isOpen = FeatureGate::IsOpen(FeatureType::x2_speed),
               isRunning = Service().GetX2SpeedTimeRemain() > 0;
    x2SpeedRemoveAdBtn->Owner().SetActive(isOpen && hasRemovedAds);
    x2SpeedRemoveAdTxt->Set(LocalizeService::GetLocalizedString(Service().IsX2SpeedOnWithoutAds() ? "x2_on" : "x2_off"));
    x2SpeedAdsBtn->Owner().SetActive(!isOpen || (!hasRemovedAds && !isRunning));
    lockObj->SetActive(!isOpen);
    adIcon->SetActive(isOpen && PlayerService::Of<TutorialService>().IsUsedX2SpeedFree());
    x2CountTimeObj->SetActive(isOpen && !hasRemovedAds && isRunning);
    if (std::exchange(_wasSpeedDoubled, isRunning) && !isRunning && !hasRemovedAds)
        UIService::ShowToastNotification(LocalizeService::GetLocalizedString("x2_over"));  // or the game would just seem slower
    UpdateRealTime(0);
}

void X2SpeedAdsUI::UpdateRealTime(float) {
    countTimeX2Txt->Set(TimeExtension::ToStringForDisplay(Duration::FromSeconds(Service().GetX2SpeedTimeRemain())));
}

void X2SpeedAdsUI::OnClickAd() {
    if (!FeatureGate::CheckOpen(FeatureType::x2_speed)) return;
    const auto start = [](bool isWatched) {
        if (!isWatched) return;
        PlayerService::Of<TutorialService>().SetX2SpeedFree();
        Service().OnWatchAdsX2SpeedSuccess();
    };
    if (PlayerService::Of<TutorialService>().IsUsedX2SpeedFree()) Service().ShowAd(start, AdPlacementType::x2_speed, "");
    else start(true);
}

void X2SpeedAdsUI::ToggleDoubleSpeed() {
    Service().SwitchX2SpeedWithoutAds(!Service().IsX2SpeedOnWithoutAds());
    Refresh();
}
