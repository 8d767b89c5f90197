#include "app/register.h"

#include "foundation/register.h"
#include "playerdata/register.h"

void RegisterGame(engine::Game& game) {
    RegisterFoundation(game);
    RegisterPlayerData(game);
}
