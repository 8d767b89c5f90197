#include "foundation/hide_me.h"

#include "engine/game.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"

void DisableMe::Enabled() { _goesAt = GetGame().ScaledNow() + lifeTime; }
void DisableMe::Frame(float) {
    if (GetGame().ScaledNow() >= _goesAt) Go();
}
void HideMe::Go() { SingleBehaviour::Of<PoolService>().DeSpawn(this); }
