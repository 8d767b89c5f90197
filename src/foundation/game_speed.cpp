#include "foundation/game_speed.h"

#include <array>
#include <optional>

#include "foundation/singleton.h"

namespace {
struct Wishes {
    std::array<std::optional<float>, 3> said;
    float counts = 1;
};
}  // namespace

static void Say(SpeedBy who, std::optional<float> timeScale) {
    Wishes& wishes = Singleton::Of<Wishes>();
    wishes.said[static_cast<size_t>(who)] = timeScale;
    float speed = 1;
    for (const auto& wish : wishes.said) speed = wish.value_or(speed);
    // Only when it changes: a tool that has called Game::SetSpeed itself keeps its speed.
    if (std::exchange(wishes.counts, speed) != speed) engine::Game::Current().SetSpeed(speed);
}

void GameSpeed::Set(SpeedBy who, float timeScale) { Say(who, timeScale); }
void GameSpeed::Clear(SpeedBy who) { Say(who, {}); }
