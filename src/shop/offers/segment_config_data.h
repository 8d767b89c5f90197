#pragma once
#include "economy/resource_item.h"
#include "foundation/load_resource_service.h"
#include "playerdata/schedule/event_time.h"

ENUM(SegmentChildPackType, EliteDungeon, Adventure, RemoveAd, AutoBlessing, Membership, PremiumPass, HeroPack, Ascension, ThreeLegendary,
    ThreeMythic, Customized, EliteCustomized, Growth, Market, Zodiac, World, UltimateGuardian)

// Several packs for one price.
struct ComboSegmentPackCsv {
    std::string saleProductId, originProductId;  // the product that is bought, and the one whose price is shown as the usual price
    PackType packType = PackType::none;
    std::string productId, backgroundPath;  // productId: the combo's own id; the store sells it as saleProductId
    std::vector<SegmentChildPackType> childPackTypes;
    DESCRIBE(ComboSegmentPackCsv, saleProductId, originProductId, packType, productId, backgroundPath, childPackTypes)
};

// One part of a combo. It gives out its rewards itself, or it is a product of the catalogue: then `rewards` is only what is shown for it.
struct SegmentChildPackCsv {
    SegmentChildPackType childPackType = SegmentChildPackType::EliteDungeon;
    std::string childPackName, childPackProductId;
    std::vector<ResourceItemCsv2> rewards;
    // Whether the part is a product of the catalogue. Then `rewards` is only what is shown for it.
    bool IsProduct() const { return !childPackProductId.empty(); }
    DESCRIBE(SegmentChildPackCsv, childPackType, childPackName, childPackProductId, rewards)
};

namespace Segment {
// The combos, which are several packs for one price, and the packs in them.
struct SegmentConfigData {
    std::vector<ComboSegmentPackCsv> combos;
    std::vector<SegmentChildPackCsv> children;
    engine::Dictionary<std::string, ComboSegmentPackCsv> segmentPacks;
    engine::Dictionary<SegmentChildPackType, SegmentChildPackCsv> childPacks;

    const ComboSegmentPackCsv* FindBySaleProductId(const std::string& saleProductId) const;
    void Convert() {
        FillMap(segmentPacks, combos, &ComboSegmentPackCsv::productId);
        FillMap(childPacks, children, &SegmentChildPackCsv::childPackType);
    }
    DESCRIBE(SegmentConfigData, combos, children)
};
}  // namespace Segment
using Segment::SegmentConfigData;
