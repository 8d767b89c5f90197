#include "app/register.h"

#include "campaign/register.h"
#include "economy/register.h"
#include "foundation/register.h"
#include "home/uikit/register_uikit.h"
#include "heroes/register.h"

void RegisterGame(engine::Game& game) {
    RegisterFoundation(game);
    RegisterUiKit(game);
    RegisterEconomy(game);
    RegisterHeroes(game);
    RegisterCampaign(game);
}
