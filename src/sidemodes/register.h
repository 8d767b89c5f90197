#pragma once
namespace engine {
class Game;
}
void RegisterSideModes(engine::Game& game);
