#pragma once
#include "economy/resource_item.h"
#include "uikit/buttons.h"
#include "uikit/rewards.h"

// The argument of ModalSelectCustomizeReward: the rewards to choose from, and what is called with the chosen one.
struct SelectRewardData {
    std::vector<ResourceItem> poolResource;
    std::function<void(const ResourceItem&)> onSelected;
};

// A title and the rewards of one kind below it.
class ContentByResource : public engine::Component {
public:
    Ref<Text> title;
    Ref<engine::Grid> container;
    DESCRIBE(ContentByResource, title, container)
    void SetTitle(ResourceType kind);
    void RebuildUI();  // lays the tiles out again
};

// A reward that can be ticked.
class CustomizeRewardSelectItem : public engine::Component {
public:
    Ref<ModuleUiItemReward> itemReward;
    Ref<Object> selectedObj;
    DESCRIBE(CustomizeRewardSelectItem, itemReward, selectedObj)
    const ::ResourceItem& ResourceItem() const { return itemReward->ResourceItem(); }
    void SetOnSelectedReward(std::function<void(CustomizeRewardSelectItem&)> onSelect);
    void OnClickSelect();
    void LoadSelected(bool isSelected);

private:
    std::function<void(CustomizeRewardSelectItem&)> _onSelectAction;
};

// Lets the player choose one of several rewards. Calls onSelected once, with the ticked one; closing the modal in any other way chooses nothing.
class ModalSelectCustomizeReward : public Modal {
public:
    Ref<CustomizeRewardSelectItem> rewardItem;  // the tile that the others are copies of
    Ref<ContentByResource> contentByResource;   // the block that the other blocks are copies of
    Ref<engine::Column> contentParent;
    Ref<BaseButtonUI> confirmBtn;
    DESCRIBE(ModalSelectCustomizeReward, rewardItem, contentByResource, contentParent, confirmBtn)
    Task<> Initialize(Args args) override;

protected:
    void Created() override;

private:
    void LoadItems(const std::vector<ResourceItem>& rewards);
    void OnSelectReward(CustomizeRewardSelectItem& tile);
    void OnClickConfirm();

    std::vector<Ref<CustomizeRewardSelectItem>> _items;
    std::optional<ResourceItem> _selectedReward;
    std::function<void(const ResourceItem&)> _onSelected;
};
