#pragma once
namespace engine {
class Game;
}
void RegisterMine(engine::Game& game);
