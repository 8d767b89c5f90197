#pragma once

// What the shop and its passes sell. They have not opened yet: nothing is for sale, nothing was bought.
class ShopService {
public:
    bool IsHeroInShopBundle(int) { return false; }
    bool IsFirstPurchase() { return false; }
    bool IsClaimedFirstPurchase() { return false; }
};

class BattlePassService {
public:
    bool IsHeroInBattlePass(int) { return false; }
    bool IsUnlockPremium() { return false; }
};

class FlameBornPassService {
public:
    int GetHero() { return -1; }
    bool IsUnlockPremium() { return false; }
};
