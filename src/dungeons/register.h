#pragma once
namespace engine {
class Game;
}
void RegisterDungeons(engine::Game& game);
