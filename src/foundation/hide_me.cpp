#include "foundation/hide_me.h"

#include "foundation/pool_service.h"
#include "foundation/singleton.h"

void DisableMe::Enabled() { _end = GetGame().ScaledNow() + lifeTime; }

void DisableMe::Frame(float) {
    constexpr double kHair = 1e-6;
    if (GetGame().ScaledNow() >= _end - kHair) Go();
}

void HideMe::Go() { SingleBehaviour::Of<PoolService>().DeSpawn(this); }
