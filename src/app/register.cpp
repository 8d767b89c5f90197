#include "app/register.h"

#include "campaign/register.h"
#include "economy/register.h"
#include "foundation/register.h"
#include "heroes/register.h"

void RegisterGame(engine::Game& game) {
    RegisterFoundation(game);
    RegisterEconomy(game);
    RegisterHeroes(game);
    RegisterCampaign(game);
}
