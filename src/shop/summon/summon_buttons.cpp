#include "shop/summon/summon_buttons.h"

#include "engine/format.h"
#include "foundation/localize_service.h"

void GachaButtonUI::SetData(const BigNumber& quantity, int numberOfGacha, bool canGacha) {
    _spentButtonUI->SetData(quantity.GetValueInInteger(), canGacha, !canGacha);
    _numberOfGacha->Set(LocalizeService::GetLocalizedString("summon_x", {numberOfGacha}));
    if (notificationBadge) notificationBadge->SetActive(canGacha);
}

void GachaButtonAdsUI::SetData(int numberOfGacha, const AdLimit& ads, Action callback) {
    const bool coolsDown = ads.IsCoolingDown(), isReady = ads.Check().IsSuccess();
    SetNumberOfGacha(numberOfGacha);
    _adsProcess->Set(engine::Format("{0}/{1}", {ads.Left(), ads.MaxPerDay()}));
    SetSprite(isReady);
    _adsObj->SetActive(!coolsDown);
    notificationBadge->SetActive(isReady);
    _timeRemainUI->Owner().SetActive(coolsDown);
    if (coolsDown) _timeRemainUI->SetData(ads.TimeLeft(), std::move(callback));
}
