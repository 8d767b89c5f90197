#include "sidemodes/mine/player_miner.h"

void PlayerMinerCollection::OnNewDay() {
    IsClaimIdleRewards = false;
    TimePlayFree = TimePlayByAd = MarketItemRefreshNumber = 0;
    MarketItems.clear();
}

bool PlayerMinerCollection::SubItemConsumable(ItemConsumableType type) {
    if (GetItemConsumable(type) < 1) return false;
    AddItemConsumable(type, -1);
    return true;
}
