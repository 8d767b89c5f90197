#pragma once
namespace engine {
class Game;
}
void RegisterPets(engine::Game& game);
