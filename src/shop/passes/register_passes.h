#pragma once
namespace engine {
class Game;
}

// Registers the two battle passes: the season pass and the flame pass.
void RegisterPasses(engine::Game& game);
