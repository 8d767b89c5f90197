#pragma once
namespace engine {
class Game;
}
void RegisterSkills(engine::Game& game);  // adds the skills' services and pages to the game, once as it starts
