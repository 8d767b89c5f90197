#pragma once
// A stall with new goods every day: what was drawn from its table lies there, each thing has a price in the stall's money and is sold
// once. The mine's market and the giant's sweet shop are such stalls; each keeps its goods in its own record.
#include "analytics/sources.h"
#include "uikit/buttons.h"
#include "uikit/rewards.h"

struct DayStall {  // a small shop: the money that it takes, and how analytics names what is spent and earned there
    MoneyType money;
    SpendSource spent;  // the name under which analytics counts what players pay here
    EarnSource earned;  // the name under which analytics counts what players get here

    // The reward of a table's row. A random one, such as any pet of a rarity, is drawn now, so that the player sees what he buys.
    static ResourceItem PickItem(const ResourceItemCsv2& reward);
    // Turns rows that were drawn from a table into the goods of the stall. `cost`: the field of a row that contains the price.
    template <class Item, class Row>
    static std::vector<Item> MakeItems(const std::vector<Row>& drawn, int32_t Row::*cost) {
        std::vector<Item> items;
        for (const Row& row : drawn) items.push_back({static_cast<int32_t>(items.size()), row.GetReward(), false, row.*cost});
        return items;
    }

    // Takes the price, gives the item to the player and shows it. The caller has already marked it as sold in its record.
    void Sell(const ResourceItem& item, int cost, std::string_view boughtId = {}) const;
    void ShowPrice(SpentButtonUI& button, int cost) const;  // red while it is too dear
};

// Shows one item of a DayStall, a shop with new goods every day: with its price, or with a banner once it is sold.
class DayStallElement : public engine::Component {
public:
    Ref<ModuleUiItemReward> itemReward;
    Ref<SpentButtonUI> buyBtn;
    Ref<Object> boughtBanner;
    DESCRIBE(DayStallElement, itemReward, buyBtn, boughtBanner)
    void Show(const DayStall& stall, const ResourceItem& item, bool isSold, int cost, Action buy);
};
