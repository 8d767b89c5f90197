#pragma once
namespace engine {
class Game;
}

// The season's pass and the flame's pass.
void RegisterPasses(engine::Game& game);
