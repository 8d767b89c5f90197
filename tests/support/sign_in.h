#pragma once
// Signs in and loads the player whose saves the game has, as the loading screen does.
#include <stdexcept>

#include "foundation/singleton.h"
#include "playerdata/player_save_load_service.h"
#include "playerdata/player_service.h"
#include "start/account/firebase_service.h"
#include "start/account/login_service.h"

inline engine::Task<> SignIn() {
    auto& accounts = Singleton::Of<FirebaseService>();
    co_await accounts.Initialize(false);
    if (accounts.GetPlayerId().empty()) co_await Singleton::Of<LoginService>().Login(AuthMethod::LOGIN_GUEST, false);
    if (!(co_await Singleton::Of<PlayerSaveLoadService>().LoadDataAfterFinishLogin(false)).IsSuccess())
        throw std::runtime_error("his saves cannot be loaded");
    co_await PlayerService::InitializeServices();
    Singleton::Of<PlayerSaveLoadService>().IsStart = true;
}
