#include "start/activity_start_game.h"

#include "analytics/trackers.h"
#include "engine/templates.h"
#include "foundation/application.h"
#include "foundation/file_trouble.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/network.h"
#include "foundation/preferences.h"
#include "foundation/time_service.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/player_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "start/account/firebase_service.h"
#include "start/account/login_service.h"
#include "start/start_game.h"

extern const ModalType modal_login;

// The steps belong to the game, not to the loading screen: they go on when it has closed.
static engine::Life& Forever() { return engine::Game::Current().Forever(); }

void ActivityStartGame::DidShow(Args args) {
    _startTime = GetGame().UnscaledNow();
    if (class Initialize* initialize = args.Or(0, Ref<class Initialize>())) initialize->InitializeThirdParty();
    _splashArt = args.Or(1, Ref<SplashArt>());
    Start().Forget();
}

void ActivityStartGame::ShowProgress(float value, const char* key) {
    loadingBar->SetData(value, LOADING_SECOND);
    statusTxt->Set(LocalizeService::GetLocalizedString(key));
}

// Tells the player what went wrong. The step is tried again when he closes the card, also with a tap beside it.
void ActivityStartGame::AskToRetry(std::function<Task<>(ActivityStartGame&)> step, const std::string& why) {
    StartGame::HasFailed() = true;
    const auto retry = [self = Ref<ActivityStartGame>(this), step] {
        if (self) self->Try(step).Forget();
    };
    UIService::OpenModalPopupConfirm(retry, Localized("data_load_fail") + why, {}, {}, retry, true, false, false, UiConstant::ModalPreview)
        .Forget();
}

Task<> ActivityStartGame::Try(std::function<Task<>(ActivityStartGame&)> step) {
    std::string why;
    StartGame::HasFailed() = false;
    try {
        co_await step(*this);
        co_return;
    } catch (const engine::Unreadable& e) {
        engine::LogError("The game cannot start: {}", e.what());
        const FileTrouble trouble = FileTrouble::Of(e.file, e.code());
        why = "\n\n" + Localized("data_load_kept", {trouble.reason});
        if (!trouble.remedy.empty()) why += "\n" + Localized("data_load_remedy", {trouble.remedy});
    } catch (const std::exception& e) { engine::LogError("The game cannot start: {}", e.what()); }
    AskToRetry(step, why);
}

Task<> ActivityStartGame::Start() {
    versionTxt->Set(std::string("Ver ") + Application::Version);
    statusTxt->Set("");
    TimeService::LoadSyncTimeServer().Forget();
    co_await LocalizeService::Initialize();
    ShowActivities();
    PreloadAllCsv().Forget();
    co_await Try([](ActivityStartGame& self) { return self.SignInAndLoad(); });
}

Task<> ActivityStartGame::SignInAndLoad() {
    if (!DevicePreferences().IsLoaded()) {
        DevicePreferences().Read();
        co_await LocalizeService::Initialize();  // the preferences hold the player's language
    }
    co_await InitializeFirebase();
    LoadSchedules().Forget();
    co_await Try([](ActivityStartGame& self) { return self.LoadPlayerData(); });
}

// Opens the activities that stay open for the rest of the run.
void ActivityStartGame::ShowActivities() {
    const auto show = [this](ActivityType activity, const char* layer) {
        if (GetGame().GetTemplates().Has(EnumName(activity))) UIService::OpenActivityAsync(activity, false, layer).Forget();
    };
    show(ActivityType::activity_touch_effect, UiConstant::ActivitySleepMode);
    show(ActivityType::activity_toast_short_reward, UiConstant::ActivitiesNotification);
    show(ActivityType::activity_toast_notification, UiConstant::ActivitiesNotification);
}

Task<> ActivityStartGame::PreloadAllCsv() {
    constexpr int kTablesInAFrame = 8;
    auto& resources = Singleton::Of<LoadResourceService>();
    int loaded = 0;
    for (const auto& table : resources.TablesToPreload()) {
        try {
            resources.LoadTable(table);
        } catch (const std::exception& e) {  // the start goes on without the table
            engine::LogError("{}: {}", table.key, e.what());
        }
        if (++loaded % kTablesInAFrame == 0) co_await engine::NextFrame(Forever());
    }
    _loadCsvDone = true;
}

Task<> ActivityStartGame::LookForInternet() {
    _haveInternet = co_await CheckInternet::CheckHaveInternet();
    LogHelper::LogFormat("[INTERNET] Have internet: {0}", {_haveInternet ? "True" : "False"});
}

Task<> ActivityStartGame::InitializeFirebase() {
    ShowProgress(0.35f, "loading_third_party");
    co_await LookForInternet();
    auto& accounts = Singleton::Of<FirebaseService>();
    LogHelper::Log("[FIREBASE] Init");
    co_await accounts.Initialize(_haveInternet);
    LogHelper::Log("[FIREBASE] Init done");
    if (_haveInternet && PlayerSaveLoadService::IsSignInNeeded()) co_await AskToSignIn();
    else if (accounts.GetPlayerId().empty()) co_await Singleton::Of<LoginService>().Login(AuthMethod::LOGIN_GUEST, _haveInternet);
}

// Shows the sign-in page again and again until the player has signed in. A new guest would start an empty game beside the one of his
// account.
Task<> ActivityStartGame::AskToSignIn() {
    const auto done = std::make_shared<bool>(false);
    ISubscription signedIn = Sub(this, MessageId::log_in_success, [done](const Message&) { *done = true; });
    while (!*done) {
        if (UIService::GetModalCountActive(UiConstant::ModalPreview) == 0)
            co_await UIService::OpenModalAsync(
                modal_login, {}, {.closeWhenClickOnBackDrop = false, .modalLayer = UiConstant::ModalPreview});
        co_await engine::NextFrame(Forever());
    }
    signedIn.Unsubscribe();
}

Task<> ActivityStartGame::LoadSchedules() {
    const Ref<ActivityStartGame> self = this;  // a slow cloud answers when this screen has long closed
    try {
        if (_haveInternet) co_await Singleton::Of<ServerAdminLoadService>().OnOnlineLoadData(true);
    } catch (const std::exception& e) {
        LogHelper::LogException(e);  // the game starts without events
    }
    if (self) _loadConfigDone = true;
}

Task<> ActivityStartGame::LoadPlayerData() {
    ShowProgress(0.65f, "loading_collection_data");
    const ResultCode code = co_await Singleton::Of<PlayerSaveLoadService>().LoadDataAfterFinishLogin(_haveInternet);
    if (code.IsSuccess()) {
        co_await OnFinishLoadData();
    } else if (code == LogicCode::DATA_CONFLICTED) {
        const std::function<void(bool)> chosen = [self = Ref<ActivityStartGame>(this)](bool) {
            if (self) self->Try([](ActivityStartGame& start) { return start.OnFinishLoadData(); }).Forget();
        };
        co_await UIService::OpenActivityAsync(ActivityType::activity_data_conflict_select, false, UiConstant::Activities, {chosen});
    } else {
        AskToRetry([](ActivityStartGame& self) { return self.LoadPlayerDataAgain(); });
        UIService::ShowLogicCodePopup(code.LogicCode);
    }
}

// Loads the player's data once more after a failure, and first looks whether the network is back.
Task<> ActivityStartGame::LoadPlayerDataAgain() {
    co_await LookForInternet();
    co_await LoadPlayerData();
}

Task<> ActivityStartGame::OnFinishLoadData() {
    if (!StartGame::IsPlayStory()) FirebaseTracker::LogLoadingScreen("loading_screen_equipping_equipment");
    co_await StartGame::Run(StartMoment::PlayerLoaded);
    co_await HandleOnLoadDone();
    Singleton::Of<PlayerSaveLoadService>().IsStart = true;
    Pub(nullptr, MessageId::can_play_game);
}

Task<> ActivityStartGame::HandleOnLoadDone() {
    ShowProgress(1, "loading_battle");
    const double latest = GetGame().SecondsUnpaused() + MAX_WAIT_SCHEDULES;  // if the cloud is slow, the game starts without events
    while (!_loadCsvDone || (!_loadConfigDone && GetGame().SecondsUnpaused() < latest)) co_await engine::NextFrame(Forever());
    std::vector<Task<>> both;
    both.push_back(PlayerService::InitializeServices());
    both.push_back(StartGame::Run(StartMoment::Services));
    co_await engine::All(std::move(both));
    if (!_hasMainMenu) co_await UIService::OpenScreenMainMenuAsync();  // when the start is tried again, the menu is open already
    _hasMainMenu = true;
    co_await StartGame::Run(StartMoment::MainMenu);
    if (StartGame::IsPlayStory()) {
        co_await PlayGame();
    } else {
        co_await UIService::OpenActivityAsync(ActivityType::activity_story, false);
        FirebaseTracker::LogLoadingScreen("loading_screen_going_to_battle");
    }
    const double seconds = GetGame().UnscaledNow() - _startTime;
    CloseActivity();  // destroys this object
    LogHelper::LogFormat("LoadTime: {0}", {seconds});
    StartGame::Begin(StartMoment::Done);
}

Task<> ActivityStartGame::PlayGame() {
    co_await StartGame::Play();
    if (loadingBar->Value() < 1) loadingBar->SetData(1, 0);
    co_await engine::Frames(10, Forever());
}

void ActivityStartGame::CloseActivity() {
    if (_splashArt) _splashArt->Open();
    GetGame().isHurrying = false;
    if (auto* layer = ActivityContainer::Of(Owner())) layer->Hide(Key(), false);
}
