#include "start/initialize.h"

#include "analytics/attribution.h"
#include "analytics/tool_tracking_service.h"
#include "analytics/tracking_service.h"
#include "engine/http.h"
#include "foundation/game_speed.h"
#include "foundation/log_helper.h"
#include "foundation/preferences.h"
#include "foundation/singleton.h"
#include "outside/outside.h"
#include "playerdata/player_save_load_service.h"
#include "start/start_game.h"
#include "uikit/ads_service.h"

static void SaveAll() {
    TrackingService::SavePlayTime();
    Singleton::Of<PlayerSaveLoadService>().ForceSaveAll();
    GetSaveStore().Flush();
}

void Initialize::Created() {
    Owner().survives = true;
    GetGame().GetDevice().KeepAwake(true);
    GetGame().AtQuit([] {  // runs after SaveAll: the step that is added last runs first
        try {
            ToolTrackingService::EndSession();
        } catch (const std::exception& error) { LogHelper::LogException(error); }
    });
    GetGame().AtQuit(SaveAll);
}

void Initialize::Started() {
    SetTimeScale(TIME_SCALE_DEFAULT);
    outside::Outside::Get().http->SetTimeouts(10, 10);
}

void Initialize::Paused(bool paused) {
    GetGame().GetDevice().KeepAwake(!paused);  // lets the device sleep while the game is in the background
    if (!paused) return;
    SaveAll();
    Singleton::Of<PlayerSaveLoadService>().RequireComparisonWithCloud();
}

void Initialize::SetTimeScale(float timeScale) { GameSpeed::Set(SpeedSource::Boost, timeScale); }

engine::Task<> Initialize::InitializeFacebook() {
    auto& network = *outside::Outside::Get().social;
    if (network.IsInitialized() || co_await network.Initialize(engine::Game::Current().Forever())) OnFacebookInitComplete();
    else LogHelper::LogWarning("[FACEBOOK INIT] Failed to Initialize the Facebook SDK");
}

void Initialize::OnFacebookInitComplete() { outside::Outside::Get().social->ActivateApp(collectsDeviceId, allowsAdTracking); }

void Initialize::InitializeAppFlyer() {
    Singleton::Of<AppsFlyerService>().Initialize({appsFlyerDevKey, collectsDeviceId}, appsFlyerListener.Get());
}

void Initialize::InitializeThirdParty() {
    InitializeFacebook().Forget();
    AdsService::InitializeMaxSdk({maxSdkKey, rewardedAdUnitId, hasConsent}, [this] { InitializeAppFlyer(); });
    StartGame::Run(StartMoment::ThirdParty).Forget();
}
