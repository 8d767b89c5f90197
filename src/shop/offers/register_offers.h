#pragma once
namespace engine {
class Game;
}

// Registers the offers that open by themselves outside the shop.
void RegisterOffers(engine::Game& game);
