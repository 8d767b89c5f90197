#pragma once
namespace engine {
class Game;
}

// Registers the season's pass and the flame's pass.
void RegisterPasses(engine::Game& game);
