#include "foundation/game_speed.h"

#include <array>
#include <optional>

#include "foundation/singleton.h"

namespace {
// The factors for the speed of the game; 1 is normal speed.
struct Speeds {
    std::array<std::optional<float>, 3> wanted;  // the speed that each SpeedSource has set; empty: none
    float current = 1;                           // the speed that was last given to the engine
};
}  // namespace

static void SetWantedSpeed(SpeedSource who, std::optional<float> timeScale) {
    Speeds& speeds = Singleton::Of<Speeds>();
    speeds.wanted[static_cast<size_t>(who)] = timeScale;
    float speed = 1;
    for (const auto& wanted : speeds.wanted) speed = wanted.value_or(speed);
    // Sets the engine's speed only when the result changes, so that a tool that has called Game::SetSpeed itself keeps its speed.
    if (std::exchange(speeds.current, speed) != speed) engine::Game::Current().SetSpeed(speed);
}

void GameSpeed::Set(SpeedSource who, float timeScale) { SetWantedSpeed(who, timeScale); }
void GameSpeed::Clear(SpeedSource who) { SetWantedSpeed(who, {}); }
