#pragma once
// Whoever buys something for the first time gets a present. It comes when the goods have been looked at, and at each start until it
// was taken.
#include <vector>

#include "foundation/messages.h"

class FirstPurchaseService {
public:
    void RegisterEvent();              // called at the first purchase: the present is shown when the player has looked at the goods
    void ShowFirstPurchaseActivity();  // opens the present's page when its turn comes, unless the present was taken
    static engine::Task<> CheckShowFirstPurchase();  // shows the present of the first purchase, once
    static bool IsPresentWaiting();                  // whether the present is earned and not taken yet

private:
    std::vector<ISubscription> _subscriptions;
};
