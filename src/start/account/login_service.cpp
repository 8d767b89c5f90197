#include "start/account/login_service.h"

#include "engine/log.h"
#include "foundation/singleton.h"
#include "foundation/utility_game.h"
#include "playerdata/player_auth_service.h"
#include "start/account/firebase_service.h"

using engine::Task;

// Whether the game in play belongs to an account that this device has forgotten. No guest may take it over: the next start asks the player
// to sign in.
static bool DidDeviceForgetAccount() {
    if (!Singleton::Of<PlayerSaveLoadService>().IsLoaded() || !PlayerSaveLoadService::CurrentPlayerId().empty()) return false;
    const auto player = PlayerSaveLoadService::AuthCollection().SnapshotFromDevice();
    return player && !player->Email.empty();
}

Task<ResultCode> LoginService::Login(int authMethod) { return Login(authMethod, UtilityGame::CheckInternetConnection()); }

Task<ResultCode> LoginService::Login(int authMethod, bool haveInternet) {
    auto& accounts = Singleton::Of<FirebaseService>();
    if (!haveInternet)
        co_return authMethod == AuthMethod::LOGIN_GUEST || authMethod == AuthMethod::LOGIN_AUTO ? LogicCode::SUCCESS
                                                                                                : LogicCode::NEED_CONNECT_INTERNET;
    switch (authMethod) {
        case AuthMethod::LOGIN_GUEST:
            if (DidDeviceForgetAccount()) co_return LogicCode::FAILED;
            co_return co_await accounts.LoginGuest();
        case AuthMethod::LOGIN_AUTO:
        case AuthMethod::LOGIN_GOOGLE:
        case AuthMethod::BINDING_GOOGLE:
            co_await accounts.LoginGuest();  // so that there is an account to add the identity to
            co_return co_await accounts.LoginGoogle(authMethod);
        case AuthMethod::LOGIN_APPLE:
        case AuthMethod::BINDING_APPLE: co_return co_await accounts.LoginApple(authMethod);
        default: engine::LogError("Login {} is not implemented", authMethod); co_return LogicCode::FAILED;
    }
}

ResultCode LoginService::SignOut() { return Singleton::Of<FirebaseService>().SignOut(); }
