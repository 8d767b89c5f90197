#pragma once
namespace engine {
class Game;
}
void RegisterLand(engine::Game& game);
