#include "foundation/hide_me.h"

#include "engine/game.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"

void DisableMe::Enabled() { _hidesAt = GetGame().ScaledNow() + lifeTime; }
void DisableMe::Frame(float) {
    if (GetGame().ScaledNow() >= _hidesAt) HideObject();
}
void HideMe::HideObject() { SingleBehaviour::Of<PoolService>().DeSpawn(this); }
