#pragma once
// Binds the guest's game to an account, so that it comes back on another device, or deletes it.
#include "foundation/ui/ui_service.h"
#include "uikit/buttons.h"

class ModalAccount : public Modal {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ModalAccount, appleStatusTxt, googleStatusTxt, appleBindingBtn, googleBindingBtn, guestBtn, deleteAccountBtn, deletingObj)

private:
    void LoadData();
    Task<> Bind(int authMethod);
    void OnClickedDeleteAccount();
    Task<> DeleteAccount();
    Ref<Text> appleStatusTxt, googleStatusTxt;
    Ref<BaseButtonUI> appleBindingBtn, googleBindingBtn;
    Ref<Button> guestBtn, deleteAccountBtn;
    Ref<Object> deletingObj;
};

// Two ways to sign in.
class ModalLogin : public Modal {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ModalLogin, loginGoogleBtn, loginGuestBtn, blockInput)

private:
    Task<> SignIn(int authMethod);
    Ref<Button> loginGoogleBtn, loginGuestBtn;
    Ref<Object> blockInput;  // over everything while a sign-in runs
};
