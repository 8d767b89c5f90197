#pragma once
// Whoever buys something for the first time gets a present. It comes when the goods have been looked at, and at each start until it
// was taken.
#include <vector>

#include "foundation/messages.h"

class FirstPurchaseService {
public:
    void RegisterEvent();  // the first purchase was made: the next chance brings the present
    void ShowFirstPurchaseActivity();
    void CheckShowFirstPurchase();  // shows once what waits for the first buyer, as soon as it may
    static bool IsWaiting();        // bought, and not taken yet

private:
    std::vector<ISubscription> _subscriptions;
};
