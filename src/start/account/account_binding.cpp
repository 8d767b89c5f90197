#include "start/account/account_binding.h"

#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/player_save_load_service.h"
#include "start/account/login_service.h"
#include "uikit/turns.h"

void AskToRestartGame() {
    const auto quit = [] { engine::Game::Current().Quit(); };
    UIService::OpenModalPopupConfirm(quit, LocalizeService::GetLocalizedString("need_reopen_app"), {}, {}, quit, true, false).Forget();
}

Task<ResultCode> AccountBinding::SignInAndLoad(int authMethod, std::function<void()> signedIn) {
    const PlayerSaveLoadService::BindingToAccount hold;
    const ResultCode code = co_await Singleton::Of<LoginService>().Login(authMethod);
    if (!code.IsSuccess()) co_return code;
    signedIn();
    if (authMethod != AuthMethod::LOGIN_GUEST && Singleton::Of<PlayerSaveLoadService>().IsLoaded()) co_await OnBindingSuccess();
    co_return code;
}

void AccountBinding::LetPlayerChooseSaveOnHomeScreen() {
    Turns::WaitForHomeScreen(ViewQueueTurn::Question,
        [] { return Turns::Open(ActivityType::activity_data_conflict_select, {std::function<void(bool)>(OnFinishSelectConflictData)}); });
}

Task<> AccountBinding::LetPlayerChooseSave() {
    return UIService::OpenActivityAsync(ActivityType::activity_data_conflict_select, false, UiConstant::Activities,
        {std::function<void(bool)>(OnFinishSelectConflictData)});
}

Task<> AccountBinding::OnBindingSuccess() {
    const ResultCode code = co_await Singleton::Of<PlayerSaveLoadService>().LoadDataAfterBinding();
    Pub(nullptr, MessageId::on_binding_success);
    if (code == LogicCode::DATA_CONFLICTED) {
        co_await LetPlayerChooseSave();
    } else if (!code.IsSuccess()) {
        // Offers to try again. If the player declines, he chooses between the device's and the cloud's game once the cloud answers.
        co_await UIService::OpenModalPopupConfirm(
            [] { OnBindingSuccess().Forget(); }, LocalizeService::GetLocalizedString("data_load_fail"));
    }
}

void AccountBinding::OnFinishSelectConflictData(bool selectLocal) {
    Pub(nullptr, MessageId::player_reload_data_after_binding);
    if (!selectLocal) AskToRestartGame();
}
