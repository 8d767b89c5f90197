#include "start/start_game.h"

#include <algorithm>
#include <map>
#include <vector>

#include "foundation/network.h"
#include "foundation/singleton.h"
#include "foundation/utility_game.h"
#include "playerdata/player_save_load_service.h"
#include "playerdata/schedule/server_admin_load_service.h"
#include "start/account/login_service.h"
#include "uikit/turns.h"

using engine::Task;

namespace {
struct Steps {
    std::map<StartMoment, std::vector<StartGame::Step>> at;
    std::function<bool()> isStoryPlayed;  // whether the player has already seen the opening story
    bool hasFailed = false;
    engine::Life stepsWhilePlayingLife{nullptr};  // the steps after Play are tied to it: another call of Play ends them
};
}  // namespace

static Steps& State() { return Singleton::Of<Steps>(); }

bool& StartGame::HasFailed() { return State().hasFailed; }

void StartGame::At(StartMoment moment, Step step) { State().at[moment].push_back(std::move(step)); }

Task<> StartGame::Run(StartMoment moment) {
    const std::vector<Step> steps = State().at[moment];
    for (const Step& step : steps) co_await step();
}

void StartGame::Begin(StartMoment moment) {
    const std::vector<Step> steps = State().at[moment];
    for (const Step& step : steps) [](Step begun) -> Task<> { co_await begun(); }(step).Forget();
}

// Whether the internet and the accounts answer. Signs in a guest who began without a network, and so has no account yet.
static Task<bool> IsOnline() {
    if (!co_await CheckInternet::CheckHaveInternet()) co_return false;
    if (PlayerSaveLoadService::CurrentPlayerId().empty()) co_await Singleton::Of<LoginService>().Login(AuthMethod::LOGIN_GUEST, true);
    co_return !PlayerSaveLoadService::CurrentPlayerId().empty();
}

// Waits until the internet and the accounts answer. Asks less and less often, in the end once a minute.
static Task<> WaitUntilOnline(engine::Life& life) {
    for (double wait = 2;; co_await engine::Delay(engine::Unscaled{wait}, life)) {
        if (!UtilityGame::CheckInternetConnection()) continue;
        if (co_await IsOnline()) co_return;
        wait = std::min(60., wait * 2);
    }
}

// Runs the steps of the start that can wait until the player is playing: some at once, the others when there is a network.
static Task<> RunStartStepsWhilePlaying(engine::Life& life) {
    co_await engine::Frames(10, life);
    StartGame::Begin(StartMoment::Playing);
    co_await WaitUntilOnline(life);
    // A start without a network could not load the schedules, so they are loaded now. Season packs and the card that demands a newer
    // version wait for the next start, so that the player can go on.
    auto& schedules = Singleton::Of<ServerAdminLoadService>();
    const bool isLate = !schedules.HasTriedToLoad();
    if (isLate) co_await schedules.OnOnlineLoadData(false);
    StartGame::Begin(StartMoment::Online);
    if (isLate) Turns::BeginDay();  // runs the day's steps once more, as the events are known only now
}

Task<> StartGame::Play() {
    State().stepsWhilePlayingLife.Restart();
    co_await Run(StartMoment::Play);
    RunStartStepsWhilePlaying(State().stepsWhilePlayingLife).Forget();
}

void StartGame::SetStoryPlayedCheck(std::function<bool()> played) { State().isStoryPlayed = std::move(played); }
bool StartGame::IsPlayStory() { return !State().isStoryPlayed || State().isStoryPlayed(); }
