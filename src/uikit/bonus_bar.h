#pragma once
#include <functional>
#include <string>
#include <vector>

#include "economy/resource_item.h"
#include "uikit/reused_items.h"

// A chest on a BonusBar, which opens at a number of points.
class BonusChest : public engine::Component {
public:
    std::vector<std::string> shut, open;  // pictures, from the plainest chest to the crowned one, which only the last mark has
    std::string empty;                    // picture of a chest whose reward was claimed
    float readyScale = 1;                 // scale of the picture of a chest that can be claimed
    Ref<Image> chest;
    Ref<Object> light, check;  // shown when the chest can be claimed, and once it was
    Ref<Text> valueTxt;        // the points that open the chest
    Ref<engine::Button> button;
    DESCRIBE(BonusChest, shut, open, empty, readyScale, chest, light, check, valueTxt, button)
};

// A bar of points with a chest at each mark. The marks come from the table, so any number of chests finds its place.
class BonusBar : public engine::Component {
public:
    // A place on the bar where a chest stands.
    struct Mark {
        int require = 0;  // the points that open the chest
        bool canClaim = false, isClaimed = false;
        std::vector<ResourceItem> rewards;  // shown when somebody taps a chest that is not ready
    };
    Ref<Image> fill;
    Ref<Text> points;
    Ref<BonusChest> chestSample;  // copied for each chest on the bar
    DESCRIBE(BonusBar, fill, points, chestSample)
    // `length` is the number of points of the whole bar; 0 without marks.
    void SetData(int current, float length, const std::vector<Mark>& marks, std::function<void(int require)> claim);

protected:
    void Created() override { _chests.SetTemplate(*chestSample); }

private:
    ReusedItems<BonusChest> _chests;
};
