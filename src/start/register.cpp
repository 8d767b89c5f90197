#include "start/register.h"

#include <filesystem>

#include "analytics/analytics.h"
#include "analytics/attribution.h"
#include "analytics/tracking_service.h"
#include "engine/files/sealed_file.h"
#include "engine/templates.h"
#include "foundation/localize_service.h"
#include "foundation/preferences.h"
#include "foundation/questions.h"
#include "outside/outside.h"
#include "playerdata/player_auth_service.h"
#include "playerdata/player_collections.h"
#include "start/account/account_binding.h"
#include "start/account/activity_select_data_conflict.h"
#include "start/account/modal_account.h"
#include "start/activity_force_update.h"
#include "start/activity_reload_game.h"
#include "start/activity_start_game.h"
#include "start/modal_select_language.h"
#include "start/start_game.h"
#include "start/ui_controller.h"
#include "uikit/turns.h"

extern const ModalType modal_pop_up_confirm;

// Tells a player whose save is damaged what has happened and where the rest of it lies. The damaged files are laid aside: some of them
// would not be written again for days, and he would be told at each start.
static void WarnOfDamagedSave() {
    if (PlayerAuthService::IsAccountConnectedToAnyProvider()) return;  // the damaged data comes back from the cloud
    const std::string folder = engine::Game::Current().GetOptions().saves.string();
    bool isAny = false;
    const auto look = [&](std::string_view name) {
        engine::Value ignored;
        if (PlayerSaveLoadService::Slot(name).HasDeviceCopy() || GetSaveStore().Read(name, ignored) != engine::ReadStatus::Failed) return;
        isAny = true;
        engine::SealedFile(fmt::format("{}/{}.json", folder, name)).RenameToBroken();
    };
    for (const std::string_view name : kPlayerCollections) look(name);
    for (const EventCollection& event : kEventCollections) look(event.name);
    if (!isAny) return;
    Turns::WaitForHomeScreen(ViewQueueTurn::Question, [folder] {
        return Turns::Open(modal_pop_up_confirm, {ModalConfirmData{.title = Localized("notice"),
                                                     .content = Localized("data_damaged", {folder}),
                                                     .textYes = Localized("confirm"),
                                                     .haveNoButton = false}});
    });
}

void RegisterStart(engine::Game& game) {
    engine::Templates& templates = game.GetTemplates();
    templates.Register<AppsFlyerListener>();
    templates.Register<Initialize>();
    templates.Register<UIController>();
    templates.Register<SplashArt>();
    templates.Register<ActivityStartGame>();
    templates.Register<ActivityReloadGame>();
    templates.Register<ActivityForceUpdate>();
    templates.Register<ModalAccount>();
    templates.Register<ModalLogin>();
    templates.Register<SelectDataElement>();
    templates.Register<ActivitySelectDataConflict>();
    templates.Register<LanguageSelectElement>();
    templates.Register<ModalSelectLanguage>();
    Asked().chooseCopy = &AccountBinding::LetPlayerChooseSaveOnHomeScreen;
    StartGame::At(StartMoment::PlayerLoaded, []() -> engine::Task<> { return WarnOfDamagedSave(), engine::Task<>(); });
    StartGame::At(StartMoment::Playing, []() -> engine::Task<> { return Turns::BeginDay(), engine::Task<>(); });
    Asked().trackFirstOpen = [] {
        auto& attribution = Singleton::Of<AppsFlyerService>();
        if (attribution.IsInitialize()) attribution.LogEventFirstOpen();
        else attribution.CallFirstOpenAfterInit();
    };
    Analytics::SetUserProperty("player_id", &PlayerSaveLoadService::CurrentPlayerId);
    Analytics::SetUserProperty("appsflyer_id", [] { return outside::Outside::Get().attribution->DeviceId(); });
    PlayerService::Register<TrackingService>(1);
    const auto counted = [](auto count) {
        return [count] {
            const auto record = PlayerSaveLoadService::Slot<PlayerTrackingCollection>("player_tracking").GetSnapshot();
            return std::to_string(record ? count(*record) : 0);
        };
    };
    Analytics::SetUserProperty(
        "online_time", counted([](const PlayerTrackingCollection& r) { return static_cast<int64_t>(r.OnlineTime); }));
    Analytics::SetUserProperty("iap_count", counted([](const PlayerTrackingCollection& r) { return int64_t{r.IAPCount}; }));
}
