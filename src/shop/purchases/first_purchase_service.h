#pragma once
// Offers the player a present for the first purchase. The present's page opens when the player has closed the page that shows the bought
// goods, and again every day and at every start of the game until the present is taken.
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
