#include "foundation/hide_me.h"

#include "foundation/pool_service.h"
#include "foundation/singleton.h"

engine::Task<> DisableMe::Wait() {
    co_await Delay(engine::Scaled{lifeTime}, *this);
    Go();
}

void DisableMe::Enabled() { Wait().Forget(); }
void HideMe::Go() { SingleBehaviour::Of<PoolService>().DeSpawn(this); }
