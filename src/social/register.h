#pragma once
namespace engine {
class Game;
}
void RegisterSocial(engine::Game& game);
