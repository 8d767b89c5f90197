#include "start/activity_reload_game.h"

#include "playerdata/player_service.h"
#include "start/start_game.h"
#include "uikit/turns.h"
#include "uikit/unlock_feature_service.h"

Task<> ActivityReloadGame::Initialize(Args args) {
    _documentName = args.Or(0, std::string());
    _isDataUser = args.Or(1, false);
    loadingBar->SetData(1, LOADING_SECOND);
    return {};
}

void ActivityReloadGame::DidShow(Args) { DoAllTasks().Forget(); }

Task<> ActivityReloadGame::DoAllTasks() {
    const std::string key = Key();
    auto* layer = ActivityContainer::Of(Owner());
    bool hasMainMenu = false;
    try {
        Turns::Clear();
        GetGame().LoadScene(2);
        co_await UIService::CloseAllUI();
        auto& saves = Singleton::Of<PlayerSaveLoadService>();
        if (_isDataUser) co_await saves.LoadOtherPlayerData(_documentName);
        else co_await saves.LoadDataFromServerAdmin(_documentName);
        co_await PlayerService::ReloadData();
        Singleton::Of<UnlockFeatureService>().ReloadData();
        co_await StartGame::Run(StartMoment::PlayerLoaded);
        co_await StartGame::Run(StartMoment::Services);
        co_await UIService::OpenScreenMainMenuAsync();
        hasMainMenu = true;
        co_await StartGame::Run(StartMoment::MainMenu);
        co_await StartGame::Play();
    } catch (const std::exception& e) {
        engine::LogError("The game could not be built again: {}", e.what());
        UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::FAILED));
    }
    if (!hasMainMenu) co_await UIService::OpenScreenMainMenuAsync();
    if (layer) layer->Hide(key, false);
}
