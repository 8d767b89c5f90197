#pragma once
#include "sidemodes/mine/field/field_pages.h"
#include "uikit/tutorial_hand.h"

// What a tool or a supply does, in the player's language.
std::string DescribeMineItem(ItemNonConsumableType type);
std::string DescribeMineItem(ItemConsumableType type);

// Shows a tool, with a mark for each level that it has.
class ItemNonConsumableLevelUI : public engine::Component {
public:
    engine::Color activeColor, deActiveColor;
    ItemNonConsumableType type = ItemNonConsumableType::hook;
    Ref<Image> icon;
    std::vector<Ref<Image>> levelImage;
    Ref<Button> previewBtn;
    DESCRIBE(ItemNonConsumableLevelUI, activeColor, deActiveColor, type, icon, levelImage, previewBtn)
    void Initialize(int level);

protected:
    void Created() override;
};

// Shows one of the merchant's offers. The place is locked while he has nothing for it.
class MerchantItemSellUI : public engine::Component {
public:
    int32_t slotId = 0;
    std::string normalSprite, soldOutSprite;
    Ref<Image> holder, icon;
    Ref<Object> lockObj, soldOutObj;
    Ref<SpentButtonUI> buyBtn;
    Ref<Button> previewBtn;
    DESCRIBE(MerchantItemSellUI, slotId, normalSprite, soldOutSprite, holder, icon, lockObj, soldOutObj, buyBtn, previewBtn)
    void Initialize(const PlayerMineMerchantItem* offer, int gold);
};

// The argument of ModalMinerMerchant.
struct MerchantModalData {
    Action callback;          // run when the merchant's page has been closed
    bool resumeGame = false;  // false: a new game begins, and the number of rerolls of the merchant's offers starts again at 0
    int areaId = 0;           // the area that is being played; the page does not need it
};

// The merchant's page between two levels. The play field decides what is for sale, and for how much.
class ModalMinerMerchant : public Modal {
public:
    Ref<Text> goldEarn, levelMerchant;               // levelMerchant: the level of the player's medal
    Ref<BaseButtonUI> reRollBtn, pauseBtn, nextBtn;  // reRollBtn and pauseBtn have no function and are always disabled
    Ref<Button> infoBtn;
    Ref<HeroChangeHeroItem> heroItemUI;
    std::vector<Ref<MerchantItemSellUI>> merchantItemSellUIs;
    std::vector<Ref<ItemNonConsumableLevelUI>> itemNonConsumableLevelUis;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalMinerMerchant, goldEarn, levelMerchant, reRollBtn, pauseBtn, nextBtn, infoBtn, heroItemUI, merchantItemSellUIs,
        itemNonConsumableLevelUis, handTutorial)
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    void DidPopExit(Args args) override;

private:
    void Explain(size_t step);  // explains the page to a new player, sentence by sentence from this one on
    Action _callback;
};

// Says what each of the merchant's goods does.
class ModalMerchantInstruction : public Modal {
public:
    Ref<MerchantInstructionItem> sample;
    Ref<Button> instructionBtn;  // explains how the mine is played
    DESCRIBE(ModalMerchantInstruction, sample, instructionBtn)
    Task<> Initialize(Args args) override;

private:
    ReusedItems<MerchantInstructionItem> _items;
};
