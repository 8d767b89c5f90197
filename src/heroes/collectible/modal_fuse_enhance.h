#pragma once
// Lists the fused things and, after a tap on OK, the raised levels. Arguments: the fused things, whether levels have risen, and a list of
// EnhanceMessage.
#include "heroes/collectible/collectible_card.h"
#include "heroes/collectible/collectible_ladder.h"
#include "uikit/buttons.h"
#include "uikit/rewards.h"

// A thing that was enhanced, with its level before and after.
class UIFuseEnhanceItem : public ModuleUiItemReward {
public:
    void ShowLevels(const EnhanceMessage& message);
    Ref<Text> beforeLevelTxt, afterLevelTxt;
    DESCRIBE(UIFuseEnhanceItem, beforeLevelTxt, afterLevelTxt)
};

class ModalFuseEnhance : public Modal {
public:
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;

    float seconds = 0.25f;                                             // for the first list to shrink away, and for the second to grow
    Ref<Object> fuseObject, enhanceObject;                             // shown one after the other: what was fused, then what rose in level
    Ref<ModuleShowItemRewards> fuseShowBaseItems, fuseShowFusedItems;  // the things that were fused, and those made of them
    // The lists of the fused things, of those made of them, and of the things whose level rose.
    Ref<ScrollView> baseFuseScroll, fuseScroll, enhanceScroll;
    Ref<UIFuseEnhanceItem> enhanceItemSample;  // copied for each thing that was enhanced
    Ref<BaseButtonUI> okBtn;
    DESCRIBE(ModalFuseEnhance, seconds, fuseObject, enhanceObject, fuseShowBaseItems, fuseShowFusedItems, baseFuseScroll, fuseScroll,
        enhanceScroll, enhanceItemSample, okBtn)

protected:
    void Created() override;

private:
    void ShowFusedItems(const std::vector<ResourceItem>& fused);
    void ShowEnhancedItems();
    void OnClickOk();  // goes on from the fused things to those whose level rose; after the last list closes the modal
    std::vector<EnhanceMessage> _enhanceMessage;
    ReusedItems<UIFuseEnhanceItem> _rows;
    bool _haveEnhance = false, _isShowingEnhancedItems = false;  // _haveEnhance: whether levels have risen
};
