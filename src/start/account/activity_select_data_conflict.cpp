#include "start/account/activity_select_data_conflict.h"

#include "economy/money_service.h"
#include "engine/dates.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "playerdata/rekey_by_id.h"
#include "playerdata/player_auth_service.h"

static std::string GetSaveCopyName(bool isLocal) { return LocalizeService::GetLocalizedString(isLocal ? "device" : "cloud"); }

void SelectDataElement::Created() {
    selectBtn->onClick = [this] { OnClickSelect(); };
}

void SelectDataElement::InitData(bool isLocal) {
    _isLocal = isLocal;
    const auto auth = PlayerSaveLoadService::AuthCollection().SnapshotFrom(isLocal);
    const auto money = PlayerSaveLoadService::Slot<PlayerMoneyCollection>("player_moneys").SnapshotFrom(isLocal);
    if (money) RekeyById(money->Moneys, &PlayerMoney::MoneyType);
    buttonTxt->Set(GetSaveCopyName(isLocal));
    nameTxt->Set(auth ? auth->PlayerName : "");
    levelTxt->Set(std::to_string(Asked().heroLevelsInSave(isLocal)));
    campaignLevelTxt->Set(Asked().stageLabel(Asked().stageInSave(isLocal)));
    gemTxt->Set(money ? money->GetMoney(MoneyType::gem).GetValueTextInNormal(false) : "0");
    const DateTime saved = money ? money->LastSaveTime : TimeService::CurrentTime() - Duration::FromDays(1);
    lastLoginTimeTxt->Set(LocalizeService::GetLocalizedString("last_save") + "\n" +
                          LocalizeService::GetLocalizedString("saved_at", {engine::LocalTime(saved)}));
}

void SelectDataElement::OnClickSelect() {
    UIService::OpenModalPopupConfirm([isLocal = _isLocal] { Singleton::Of<PlayerSaveLoadService>().SelectSnapshotAndSave(isLocal, true); },
        LocalizeService::GetLocalizedString("confirm_select_data", {GetSaveCopyName(_isLocal)}), {}, {}, {}, true, true, false,
        UiConstant::ModalPreview)
        .Forget();
}

void ActivitySelectDataConflict::Created() {
    Activity::Created();
    Sub(this, MessageId::select_snapshot_finish, [this](const Message& message) { OnSelectSnapshotFinish(message.As<bool>()); });
}

Task<> ActivitySelectDataConflict::Initialize(Args args) {
    localData->InitData(true);
    cloudData->InitData(false);
    _finishAction = args.Or(0, std::function<void(bool)>());
    return {};
}

void ActivitySelectDataConflict::OnSelectSnapshotFinish(bool isLocal) {
    const auto finish = std::exchange(_finishAction, {});
    if (auto* layer = ActivityContainer::Of(Owner())) layer->Hide(Key(), true);
    if (finish) finish(isLocal);
}
