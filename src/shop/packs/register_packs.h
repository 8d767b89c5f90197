#pragma once
namespace engine {
class Game;
}

// Registers what is bought with money: the store, the packs, membership and the present for the first purchase.
void RegisterPacks(engine::Game& game);
