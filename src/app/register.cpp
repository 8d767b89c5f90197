#include "app/register.h"

#include "foundation/register.h"

void RegisterGame(engine::Game& game) {
    RegisterFoundation(game);
}
