#pragma once
#include "engine/describe.h"
#include "foundation/load_resource_service.h"

// The kind of a product, which decides what feature gives out its goods (IAPConfirmService::SetGrant).
ENUM(IAPProductType, undefined = -1, battle_pass = 1, shop_bundle, shop_special, shop_limited, shop_gems, membership, mine_market,
    mine_special_pack, world_land_pack, zodiac_pack, segment, ultimate_guardian_pack, flame_born_pass)

struct IAPProductCsv {
    std::string gameProductId, googlePlayId;
    float googlePlayPrice = 0;  // in US dollars; the shop shows it when the store itself gives no price
    std::string appleAppStoreId;
    float appleAppStorePrice = 0;  // in US dollars
    IAPProductType gameProductType = IAPProductType::undefined;
    const std::string& GetStoreId() const { return googlePlayId; }
    float GetStorePrice() const { return googlePlayPrice; }
    DESCRIBE(IAPProductCsv, gameProductId, googlePlayId, googlePlayPrice, appleAppStoreId, appleAppStorePrice, gameProductType)
};

namespace IAP {

// All that can be bought with money.
struct IAPProductsData {
    std::vector<IAPProductCsv> rows, passes;  // the shop's products, and all others
    engine::Dictionary<std::string, IAPProductCsv> products;

    const engine::Dictionary<std::string, IAPProductCsv>& GetAllProducts() const { return products; }
    const IAPProductCsv* TryGetProductData(const std::string& gameProductId) const { return products.Find(gameProductId); }
    void Convert() {
        FillMap(products, rows, &IAPProductCsv::gameProductId);
        FillMap(products, passes, &IAPProductCsv::gameProductId);
    }
    DESCRIBE(IAPProductsData, rows, passes)
};

}  // namespace IAP
