#pragma once
namespace engine {
class Game;
}
void RegisterSkills(engine::Game& game);
