#include "playerdata/start/activity_start_game.h"

#include "engine/templates.h"
#include "foundation/application.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "foundation/network.h"
#include "foundation/time_service.h"
#include "foundation/ui/ui_service.h"
#include "outside/outside.h"
#include "playerdata/player_service.h"
#include "playerdata/start/start_game.h"

// The steps belong to the game, not to the loading screen: they go on when it has closed.
static engine::Life& Forever() { return engine::Game::Current().Forever(); }

void ActivityStartGame::DidShow(Args args) {
    _startTime = GetGame().UnscaledNow();
    if (class Initialize* initialize = args.Or(0, Ref<class Initialize>())) initialize->InitializeThirdParty();
    _splashArt = args.Or(1, Ref<Object>());
    Run().Forget();
}

void ActivityStartGame::Say(float value, const char* key) {
    loadingBar->SetData(value, LOADING_SECOND);
    statusTxt->Set(LocalizeService::GetLocalizedString(key));
}

Task<> ActivityStartGame::Run() {
    versionTxt->Set(std::string("Ver ") + Application::Version);
    statusTxt->Set("");
    TimeService::LoadSyncTimeServer().Forget();
    co_await LocalizeService::Initialize();
    PreloadAllCsv().Forget();
    co_await InitializeFirebase();
    _loadConfigDone = true;
    co_await LoadPlayerData();
}

Task<> ActivityStartGame::PreloadAllCsv() {
    constexpr int kTablesInAFrame = 8;
    auto& resources = Singleton::Of<LoadResourceService>();
    int loaded = 0;
    for (const auto& table : resources.Preload()) {
        resources.LoadTable(table);
        if (++loaded % kTablesInAFrame == 0) co_await engine::NextFrame(Forever());
    }
    _loadCsvDone = true;
}

Task<> ActivityStartGame::InitializeFirebase() {
    Say(0.35f, "loading_third_party");
    _haveInternet = co_await CheckInternet::CheckHaveInternet();
    LogHelper::LogFormat("[INTERNET] Have internet: {0}", {_haveInternet ? "True" : "False"});
    auto& signIn = *outside::Outside::Get().signIn;
    if (!signIn.Current()) co_await signIn.SignInAsGuest(Forever());
}

Task<> ActivityStartGame::LoadPlayerData() {
    Say(0.65f, "loading_collection_data");
    co_await OnFinishLoadData();
}

Task<> ActivityStartGame::OnFinishLoadData() {
    co_await StartGame::Run(StartMoment::PlayerLoaded);
    co_await HandleOnLoadDone();
    Pub(this, MessageId::can_play_game);
}

Task<> ActivityStartGame::HandleOnLoadDone() {
    Say(1, "loading_battle");
    while (!_loadCsvDone || !_loadConfigDone) co_await engine::NextFrame(Forever());
    std::vector<Task<>> both;
    both.push_back(PlayerService::InitializeServices());
    both.push_back(StartGame::Run(StartMoment::Services));
    co_await engine::All(std::move(both));
    co_await LoadMainScreen();
    if (StartGame::IsPlayStory()) co_await PlayGame();
    else co_await UIService::OpenActivityAsync(ActivityType::activity_story, false);
    CloseActivity();
    LogHelper::LogFormat("LoadTime: {0}", {GetGame().UnscaledNow() - _startTime});
    co_await StartGame::Run(StartMoment::Done);
}

Task<> ActivityStartGame::LoadMainScreen() {
    co_await UIService::OpenScreenMainMenuAsync();
    co_await StartGame::Run(StartMoment::MainMenu);
}

Task<> ActivityStartGame::PlayGame() {
    co_await StartGame::Run(StartMoment::Play);
    if (loadingBar->Value() < 1) loadingBar->SetData(1, 0);
    co_await engine::Frames(10, Forever());
    StartGame::Run(StartMoment::Popups).Forget();
}

void ActivityStartGame::CloseActivity() {
    if (_splashArt) _splashArt->Destroy();
    GetGame().isHurrying = false;
    if (auto* layer = ActivityContainer::Of(Owner())) layer->Hide(Key(), false);
}
