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
    // Drops the oldest finished one when there are too many: more stay than the store ever reports again. Their time counts, not their
    // order: they may have come from another copy of the player.
    if (std::ranges::count(Purchases, true, &PaidPurchase::IsDone) > kLatest)
        Purchases.erase(std::ranges::min_element(Purchases, {}, [](const PaidPurchase& one) { return std::pair(!one.IsDone, one.At); }));
}
