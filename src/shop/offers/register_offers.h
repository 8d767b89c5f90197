#pragma once
namespace engine {
class Game;
}

// What is offered outside the shop.
void RegisterOffers(engine::Game& game);
