#pragma once
// The account page. It binds a guest's game to an account, so that he can go on with it on another device, or deletes the player.
#include "foundation/ui/ui_service.h"
#include "uikit/buttons.h"

class ModalAccount : public Modal {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ModalAccount, appleStatusTxt, googleStatusTxt, appleBindingBtn, googleBindingBtn, guestBtn, deleteAccountBtn, deletingObj)

private:
    void LoadData();  // shows which accounts are connected, and switches their buttons off
    Task<> Bind(int authMethod);
    void OnClickedDeleteAccount();
    Task<> DeleteAccount();
    Ref<Text> appleStatusTxt, googleStatusTxt;
    Ref<BaseButtonUI> appleBindingBtn, googleBindingBtn;
    Ref<Button> guestBtn, deleteAccountBtn;  // both always hidden
    Ref<Object> deletingObj;                 // shown while the account is being deleted
};

// Lets the player choose whether to sign in with Google or to play as a guest.
class ModalLogin : public Modal {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ModalLogin, loginGoogleBtn, loginGuestBtn, blockInput)

private:
    Task<> SignIn(int authMethod);
    Ref<Button> loginGoogleBtn, loginGuestBtn;
    Ref<Object> blockInput;  // over everything while a sign-in runs
};
