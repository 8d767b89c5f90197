#include "shop/packs/player_shop.h"

#include <algorithm>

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

void PlayerShopCollection::KeepPurchase(PaidPurchase purchase) {
    constexpr std::ptrdiff_t kLatest = 100;
    std::erase(Purchases, purchase);
    Purchases.push_back(std::move(purchase));
    // What is still owed is never forgotten, nor what the store may report once more. What came from another copy is not the latest.
    if (std::ranges::count(Purchases, true, &PaidPurchase::IsDone) > kLatest)
        Purchases.erase(std::ranges::min_element(Purchases, {}, [](const PaidPurchase& one) { return std::pair(!one.IsDone, one.At); }));
}
