#pragma once
// Signs the player in by any of the methods below, and out. All of the game does it through this class.
#include "engine/task.h"
#include "foundation/result_code.h"

// How a player signs in, or which identity he adds to his account.
struct AuthMethod {
    // LOGIN_AUTO signs in like LOGIN_GOOGLE. Without a network it does nothing, and counts as a success.
    static constexpr int LOGIN_AUTO = -1, LOGIN_GUEST = 0, LOGIN_GOOGLE = 10, BINDING_GOOGLE = 11, LOGIN_APPLE = 20, BINDING_APPLE = 21;
};

class LoginService {
public:
    // Signs in, or adds an identity to the account, as the AuthMethod says. Offline, LOGIN_GUEST and LOGIN_AUTO succeed without doing anything;
    // all others need the network.
    engine::Task<ResultCode> Login(int authMethod);
    engine::Task<ResultCode> Login(int authMethod, bool haveInternet);
    ResultCode SignOut();
};
