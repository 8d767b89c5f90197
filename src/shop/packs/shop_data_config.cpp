#include "shop/packs/shop_data_config.h"

#include <algorithm>

#include "foundation/load_resource_service.h"

std::vector<ResourceItem> ShopIAPCsv::GetRewards() const { return ToResourceItems(rewards); }

bool ShopIAPCsv::IsHaveReward(ResourceType type) const {
    return std::ranges::find(rewards, type, &ResourceItemCsv2::resourceType) != rewards.end();
}

const engine::Dictionary<int32_t, ShopIAPCsv>& Shop::ShopDataConfig::Packs(ShopGroup group) const {
    switch (group) {
        case ShopGroup::limited: return limitedPacks;
        case ShopGroup::special: return specialPacks;
        case ShopGroup::gem: return gemPacks;
        default: return bundlePacks;
    }
}

const ShopIAPCsv* Shop::ShopDataConfig::Find(ShopGroup group, const std::string& gameProductId) const {
    for (const auto& [id, row] : Packs(group))
        if (row.gameProductId == gameProductId) return &row;
    return nullptr;
}

void Shop::ShopDataConfig::Convert() {
    FillMap(bundlePacks, bundles, &ShopIAPCsv::id);
    FillMap(limitedPacks, limited, &ShopIAPCsv::id);
    FillMap(specialPacks, specials, &ShopIAPCsv::id);
    FillMap(gemPacks, gems, &ShopIAPCsv::id);
}
