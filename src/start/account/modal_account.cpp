#include "start/account/modal_account.h"

#include "foundation/localize_service.h"
#include "playerdata/player_auth_service.h"
#include "start/account/account_binding.h"
#include "start/account/login_service.h"

Task<> ModalAccount::Initialize(Args) {
    googleBindingBtn->onClick = [this] { Bind(AuthMethod::BINDING_GOOGLE).Forget(); };
    appleBindingBtn->onClick = [this] { Bind(AuthMethod::LOGIN_APPLE).Forget(); };
    deleteAccountBtn->onClick = [this] { OnClickedDeleteAccount(); };
    LoadData();
    guestBtn->Owner().SetActive(false);
    deletingObj->SetActive(false);
    googleBindingBtn->Owner().SetActive(true);
    appleBindingBtn->Owner().SetActive(false);
    deleteAccountBtn->Owner().SetActive(false);
    return {};
}

void ModalAccount::LoadData() {
    const auto show = [](AuthBinding method, const char* name, Text& status, BaseButtonUI& button) {
        const bool connected = PlayerAuthService::IsAccountConnected(method);
        status.Set(connected ? LocalizeService::GetLocalizedString("connected") : name);
        button.SetInteractable(!connected);
    };
    show(AuthBinding::google, "Google", *googleStatusTxt, *googleBindingBtn);
    show(AuthBinding::apple, "Apple", *appleStatusTxt, *appleBindingBtn);
}

Task<> ModalAccount::Bind(int authMethod) {
    const Ref<ModalAccount> self = this;
    const ResultCode code = co_await AccountBinding::SignInAndLoad(authMethod, [self] {
        if (self) self->LoadData();
        UIService::ShowToastNotification(LocalizeService::GetLocalizedString("login_success"));
        if (self) UIService::CloseModal(self->Owner(), false);
    });
    if (!code.IsSuccess()) UIService::ShowLogicCodePopup(code.LogicCode);
}

void ModalAccount::OnClickedDeleteAccount() {
    UIService::OpenModalPopupWarning(
        [self = Ref<ModalAccount>(this)] {
            if (self) self->DeleteAccount().Forget();
        },
        LocalizeService::GetLocalizedString("confirm_delete_account"))
        .Forget();
}

Task<> ModalAccount::DeleteAccount() {
    const Ref<ModalAccount> self = this;
    deletingObj->SetActive(true);
    const bool deleted = co_await Singleton::Of<PlayerSaveLoadService>().DeletePlayerAsync();
    if (self) self->deletingObj->SetActive(false);
    if (!deleted) co_return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::NEED_CONNECT_INTERNET));
    Singleton::Of<LoginService>().SignOut();
    AskToRestartGame();
}

// ---------------------------------------------------------------- signing in

Task<> ModalLogin::Initialize(Args) {
    loginGoogleBtn->onClick = [this] { SignIn(AuthMethod::LOGIN_GOOGLE).Forget(); };
    loginGuestBtn->onClick = [this] { SignIn(AuthMethod::LOGIN_GUEST).Forget(); };
    blockInput->SetActive(false);
    return {};
}

Task<> ModalLogin::SignIn(int authMethod) {
    const Ref<ModalLogin> self = this;
    blockInput->SetActive(true);
    ResultCode code = LogicCode::FAILED;
    try {
        code = co_await AccountBinding::SignInAndLoad(authMethod, [self] {
            UIService::ShowToastNotification(LocalizeService::GetLocalizedString("login_success"));
            if (self) UIService::CloseModal(self->Owner(), false);
            Pub(self.Get(), MessageId::log_in_success);
        });
    } catch (const std::exception& e) { engine::LogError("{}", e.what()); }
    if (code.IsSuccess()) co_return;
    if (self) self->blockInput->SetActive(false);
    UIService::ShowLogicCodePopup(code.LogicCode);
}
