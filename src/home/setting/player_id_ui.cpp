#include "home/setting/player_id_ui.h"

#include "foundation/application.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/player_auth_service.h"
#include "uikit/ads_service.h"

void PlayerIdUI::Created() {
    copyBtn->onClick = [this] {
        GetGame().GetDevice().SetClipboard(playerIdTxt->Get());
        UIService::ShowToastNotification(LocalizeService::GetLocalizedString("copy_to_clipboard"));
    };
}

void PlayerIdUI::LoadUI() {
    versionTxt->Set(std::string("Ver ") + Application::Version);
    const std::string id = PlayerService::Of<PlayerAuthService>().GetPlayerId();
    playerIdObj->SetActive(!id.empty());
    playerIdTxt->Set(id);
}

void RemoveAdUI::SetTimeRemain() {
    auto& ads = PlayerService::Of<AdsService>();
    const bool isActive = ads.CanActiveRemoveAd();
    const double seconds = isActive ? ads.GetRemoveAdRemainTime() : 0;  // below 0: for ever
    const bool counts = isActive && seconds >= 0;
    _timeRemainUI->Owner().SetActive(counts);
    _statusTxt->Owner().SetActive(!counts);
    if (counts)
        _timeRemainUI->SetData(
            Duration::FromSeconds(seconds), [this] { SetTimeRemain(); }, true);
    else _statusTxt->Set(LocalizeService::GetLocalizedString(isActive ? "infinite" : "no_active"));
}
