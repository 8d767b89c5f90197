#include "foundation/hide_me.h"

#include "engine/game.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"

void DisableMe::Enabled() { _hideTime = GetGame().ScaledNow() + lifeTime; }
void DisableMe::Frame(float) {
    if (GetGame().ScaledNow() >= _hideTime) HideObject();
}
void HideMe::HideObject() { SingleBehaviour::Of<PoolService>().DeSpawn(this); }
