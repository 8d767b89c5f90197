#include "start/account/firebase_service.h"

#include <optional>

#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/network.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/player_auth_service.h"
#include "start/account/login_service.h"

using engine::Task;
using outside::Outside;
using outside::Provider;
using outside::SignInReply;

static engine::Life& Forever() { return engine::Game::Current().Forever(); }
static outside::SignIn& Accounts() { return *Outside::Get().signIn; }

std::string FirebaseAppleUtils::GenerateRawNonce() {
    return outside::MakeUnguessableText(32, "0123456789ABCDEFGHIJKLMNOPQRSTUVXYZabcdefghijklmnopqrstuvwxyz-._");
}

Task<> FirebaseService::Initialize(bool) {
    // Throws while the accounts cannot be read. The start then asks the player to try again, instead of beginning a new game for him.
    Accounts().DeviceId();
    LogHelper::Log("[FIREBASE CORE] Initialize done");
    LogHelper::Log("[FIREBASE FIRESTORE] Initialize done");
    AuthStateChanged();
    LogHelper::Log("[FIREBASE AUTH] Initialize done");
    _remoteConfig.Initialize().Forget();
    co_return;
}

std::string FirebaseService::GetPlayerId() const { return GetFirebaseUser() ? GetFirebaseUser()->playerId : std::string(); }
std::string FirebaseService::GetEmail() const { return GetFirebaseUser() ? GetFirebaseUser()->email : std::string(); }
const outside::Account* FirebaseService::GetFirebaseUser() const { return Accounts().Current(); }

void FirebaseService::AuthStateChanged() {
    const std::string user = GetPlayerId();
    if (user == _user) return;
    if (user.empty()) LogHelper::Log("[FIREBASE AUTH] Signed out ID = " + _user);
    else {
        LogHelper::Log("[FIREBASE AUTH] Signed in ID = " + user);
        Outside::Get().events->SetUserProperty("user_id", user);
    }
    _user = user;
}

static void LogRefusal(const char* what, const SignInReply& reply) {
    LogHelper::LogError(engine::Format("[FIREBASE AUTH] {0} error={1} {2}", {what, reply.error, reply.message}));
}

// Gives the game of a guest who began without a network to the account that he has got only now, which has no data yet.
static Task<> MoveGameToAccount() {
    co_await Singleton::Of<PlayerSaveLoadService>().LoadDataAfterBinding();
    PlayerService::Of<PlayerAuthService>().SetIsSelectedConflictData(true);  // the account has no other copy of the game to choose
    Pub(nullptr, MessageId::player_reload_data_after_binding);
    Pub(nullptr, MessageId::on_binding_success);
}

Task<ResultCode> FirebaseService::LoginGuest() {
    if (GetFirebaseUser()) co_return LogicCode::SUCCESS;
    const auto ask = [](engine::Life& life) { return Accounts().SignInAsGuest(life); };
    const SignInReply reply = co_await AnswerWithin<SignInReply>(
        engine::UnscaledSecondsWhileRunning{PlayerConstant::MAX_WAIT_FOR_ANSWER}, ask, {19, "the accounts do not answer", {}});
    AuthStateChanged();
    if (reply.error) {
        LogRefusal("guest", reply);
        co_return LogicCode::FAILED;
    }
    if (Singleton::Of<PlayerSaveLoadService>().IsLoaded()) co_await MoveGameToAccount();
    co_return LogicCode::SUCCESS;
}

// Asks the player whether to switch to the account to which his identity belongs. False also if the question is closed without an answer.
static Task<bool> AskToSwitchAccount(std::string name) {
    const auto answer = std::make_shared<std::optional<bool>>();
    co_await UIService::OpenModalPopupConfirm([answer] { *answer = true; },
        LocalizeService::GetLocalizedString("confirm_switch_account", {name}), {}, {}, [answer] { *answer = false; }, true, true, false,
        UiConstant::ModalPreview);
    for (int alone = 0; !*answer && alone < 10; ++alone) {
        if (UIService::GetModalCountActive(UiConstant::ModalPreview) > 0) alone = 0;
        co_await engine::NextFrame(Forever());
    }
    co_return answer->value_or(false);
}

Task<ResultCode> FirebaseService::LoginGoogle(int) {
    const auto [picked, identity] = co_await Accounts().Identify(Provider::google, Forever());
    if (picked.error) co_return LogicCode::LOGIN_GOOGLE_FAILED;
    constexpr int kAlreadyOurs = 15, kInUse = 10;
    SignInReply reply = co_await Accounts().Bind(identity, Forever());
    if (reply.error && reply.error != kAlreadyOurs) {
        LogRefusal("link", reply);
        if (reply.error == kInUse && !co_await AskToSwitchAccount(identity.email)) co_return LogicCode::BINDING_GOOGLE_CANCELLED;
        reply = co_await Accounts().SignInWith(identity, Forever());
        if (reply.error) {
            LogRefusal("sign in", reply);
            co_return LogicCode::BINDING_GOOGLE_FAILED;
        }
    }
    AuthStateChanged();
    const SignInReply mail = co_await Accounts().SendVerificationEmail(Forever());
    if (mail.error) LogRefusal("verification e-mail", mail);  // the player is signed in all the same
    co_return LogicCode::SUCCESS;
}

Task<ResultCode> FirebaseService::LoginApple(int authMethod) {
    const outside::Account* user = GetFirebaseUser();
    const bool bind = user && (authMethod == AuthMethod::BINDING_APPLE || user->IsBound());
    const auto [picked, identity] = co_await Accounts().Identify(Provider::apple, Forever());
    if (picked.error) co_return ResultCode(FirebaseUtils::ToLogicCode(picked.error));
    LogHelper::Log(bind ? "[FIREBASE AUTH] Binding with Firebase" : "[FIREBASE AUTH] Sign in with Firebase ");
    const SignInReply reply = co_await (bind ? Accounts().Bind(identity, Forever()) : Accounts().SignInWith(identity, Forever()));
    AuthStateChanged();
    if (!reply.error) co_return LogicCode::SUCCESS;
    LogRefusal(bind ? "FirebaseAccountLinkException" : "FirebaseException", reply);
    co_return ResultCode(FirebaseUtils::ToLogicCode(reply.error));
}

Task<ResultCode> FirebaseService::UnbindingGoogleAccount() {
    const SignInReply reply = co_await Accounts().Unbind(Provider::google, Forever());
    if (reply.error) LogRefusal("unlink", reply);
    co_return reply.error ? LogicCode::FAILED : LogicCode::SUCCESS;
}

ResultCode FirebaseService::SignOut() {
    try {
        Accounts().SignOut();
        AuthStateChanged();
        return LogicCode::SUCCESS;
    } catch (const std::exception& e) {
        LogHelper::LogError(std::string("SIGN OUT EXCEPTION: ") + e.what());
        return LogicCode::FAILED;
    }
}
