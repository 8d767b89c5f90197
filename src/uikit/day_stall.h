#pragma once
// A stall with new goods every day: what was drawn from its table lies there, each thing has a price in the stall's money and is sold
// once. The mine's market and the giant's sweet shop are such stalls; each keeps its goods in its own record.
#include "analytics/sources.h"
#include "uikit/buttons.h"
#include "uikit/rewards.h"

struct DayStall {
    MoneyType money;
    SpendSource spent;
    EarnSource earned;

    // Any pet or weapon of a rarity is settled when the stall opens.
    static ResourceItem Settle(const ResourceItemCsv2& reward);
    template <class Item, class Row>
    static std::vector<Item> LayOut(const std::vector<Row>& drawn, int32_t Row::*cost) {
        std::vector<Item> items;
        for (const Row& row : drawn) items.push_back({static_cast<int32_t>(items.size()), row.GetReward(), false, row.*cost});
        return items;
    }

    // Takes the price, hands over and shows what was bought. The record says already that it is gone.
    void Sell(const ResourceItem& item, int cost, std::string_view boughtId = {}) const;
    void ShowPrice(SpentButtonUI& button, int cost) const;  // red while it is too dear
};

// One of the things that lie there.
class DayStallElement : public engine::Component {
public:
    Ref<ModuleUiItemReward> itemReward;
    Ref<SpentButtonUI> buyBtn;
    Ref<Object> boughtBanner;
    DESCRIBE(DayStallElement, itemReward, buyBtn, boughtBanner)
    void Show(const DayStall& stall, const ResourceItem& item, bool isSold, int cost, Action buy);
};
