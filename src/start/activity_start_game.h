#pragma once
// The loading screen, and behind it the whole start: texts, tables, sign-in, the player's records, the services, the main menu.
#include "foundation/ui/view.h"
#include "start/initialize.h"
#include "start/splash_art.h"
#include "uikit/loading_bar.h"

class ActivityStartGame : public Activity {
public:
    static constexpr float LOADING_SECOND = 3;        // seconds in which the loading bar moves to a new value
    static constexpr double MAX_WAIT_SCHEDULES = 10;  // seconds that the start waits for the events' schedules
    DESCRIBE(ActivityStartGame, loadingBar, statusTxt, versionTxt)
    void DidShow(Args args) override;

private:
    Task<> Start();
    void ShowActivities();  // opens the activities that stay open: the sparkle at each touch, and the toasts
    Task<> PreloadAllCsv();
    Task<> SignInAndLoad();
    Task<> LookForInternet();  // finds out whether the device is online, for _haveInternet
    Task<> InitializeFirebase();
    Task<> AskToSignIn();
    Task<> LoadSchedules();  // loads the times at which events run and packs are sold
    Task<> LoadPlayerData();
    Task<> LoadPlayerDataAgain();
    Task<> OnFinishLoadData();  // runs the rest of the start, once the player's data is there
    Task<> HandleOnLoadDone();  // starts the services, then opens the main menu and, for a new player, the story
    Task<> PlayGame();
    void CloseActivity();                                        // ends the loading page, and destroys this object
    Task<> Try(std::function<Task<>(ActivityStartGame&)> step);  // runs a step of the start; if it fails, the player can try again
    void AskToRetry(std::function<Task<>(ActivityStartGame&)> step, const std::string& why = {});
    void ShowProgress(float value, const char* key);

    Ref<LoadingBar> loadingBar;
    Ref<Text> statusTxt, versionTxt;
    Ref<SplashArt> _splashArt;
    // _hasMainMenu: whether the start has already opened the main menu.
    bool _haveInternet = false, _loadCsvDone = false, _loadConfigDone = false, _hasMainMenu = false;
    double _startTime = 0;  // when this page opened, in Game::UnscaledNow: the log tells how long loading took
};
