#include "shop/packs/player_shop.h"

void PlayerShop::OnRefresh() {
    PackCreateTime = TimeService::CurrentTime();
    NumberBought = 0;
}

engine::Dictionary<int32_t, PlayerShop>& PlayerShopCollection::Packs(ShopGroup group) {
    switch (group) {
        case ShopGroup::limited: return LimitedPacks;
        case ShopGroup::special: return SpecialPacks;
        case ShopGroup::gem: return GemPacks;
        default: return BundlePacks;
    }
}

float PlayerShopCollection::GetSurprisePackRemainTime(PackType type) const {
    const PlayerSurprisePack* pack = SurprisePacks.Find(type);
    return pack ? pack->SurpriseGiftRemainTime : ShopConstant::SURPRISE_GIFT_TIME_NONE;
}

void PlayerShopCollection::SetSurprisePackRemainTime(PackType type, float seconds) { SurprisePacks[type] = {type, seconds}; }

void PlayerShopCollection::OnPurchasePack(ShopGroup group, int packId) {
    PlayerShop& pack = Packs(group)[packId];
    pack.PackId = packId;
    ++pack.NumberBought;
}

// Adds a purchase to the list, or replaces its earlier entry. None is ever dropped: the store may report any of them again, here or on
// another device.
void PlayerShopCollection::KeepPurchase(PaidPurchase purchase) {
    std::erase(Purchases, purchase);
    Purchases.push_back(std::move(purchase));
}
