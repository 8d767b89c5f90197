#include "start/start_game.h"

#include <map>
#include <vector>

#include "foundation/singleton.h"

namespace {
struct Steps {
    std::map<StartMoment, std::vector<StartGame::Step>> at;
    std::function<bool()> isStoryPlayed;
};
}  // namespace

static Steps& State() { return Singleton::Of<Steps>(); }

void StartGame::At(StartMoment moment, Step step) { State().at[moment].push_back(std::move(step)); }

engine::Task<> StartGame::Run(StartMoment moment) {
    const std::vector<Step> steps = State().at[moment];
    for (const Step& step : steps) co_await step();
}

void StartGame::Begin(StartMoment moment) {
    const std::vector<Step> steps = State().at[moment];
    for (const Step& step : steps) [](Step begun) -> engine::Task<> { co_await begun(); }(step).Forget();
}

void StartGame::SetStory(std::function<bool()> played) { State().isStoryPlayed = std::move(played); }
bool StartGame::IsPlayStory() { return !State().isStoryPlayed || State().isStoryPlayed(); }
