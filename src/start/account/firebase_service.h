#pragma once
// Signs the player in and out: as a guest, or with an account that brings his game back on another device. Each way answers with a result
// code. Also gives access to the remote configuration.
#include <string>

#include "foundation/result_code.h"
#include "outside/outside.h"
#include "playerdata/remote_config.h"

// Turns errors of the sign-in into LogicCodes.
struct FirebaseUtils {
    static constexpr int GOOGLE = 1000, ACCOUNT = 1100;  // the first LogicCode for errors of Google's sign-in, and for those of the account
    static int ToLogicCode(int32_t accountError) { return ACCOUNT + accountError; }
};

// Makes the random text (nonce) for a sign-in with Apple.
struct FirebaseAppleUtils {
    static std::string GenerateRawNonce();  // 32 letters that nobody can guess, for one sign-in
};

// Signs the player in and out, and connects his account with Apple or Google.
class FirebaseService {
public:
    // Reads the accounts; throws while they cannot be read. Does not wait for the remote configuration, which it begins to fetch.
    engine::Task<> Initialize(bool haveInternet);

    std::string GetPlayerId() const;  // empty when nobody is signed in
    std::string GetEmail() const;
    const outside::Account* GetFirebaseUser() const;

    // Signs in as a guest. Does nothing if somebody is signed in already.
    engine::Task<ResultCode> LoginGuest();
    // Lets the player pick a Google account and binds it to his account in the game. If it is bound to another one, he is asked whether to
    // switch to that one.
    engine::Task<ResultCode> LoginGoogle(int authMethod);
    // Signs in to the account that belongs to the player's Apple ID. If somebody is signed in, and authMethod is BINDING_APPLE or the account
    // is bound already, adds the Apple ID to that account instead.
    engine::Task<ResultCode> LoginApple(int authMethod);
    engine::Task<ResultCode> UnbindingGoogleAccount();
    ResultCode SignOut();
    FirebaseRemoteConfig& RemoteConfig() { return _remoteConfig; }

private:
    void AuthStateChanged();  // reports it to the log when another player has signed in, or nobody is signed in any more
    std::string _user;        // the player id at the last call of AuthStateChanged(); empty: signed out
    FirebaseRemoteConfig _remoteConfig;
};
