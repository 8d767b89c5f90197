#pragma once
#include "shop/packs/shop_pack_element.h"
#include "uikit/reused_items.h"

// A page of the shop. It looks up what is for sale whenever it opens, at midnight and after each purchase.
class SheetShopPage : public Sheet {
public:
    Ref<ScrollView> scrollRect;
    DESCRIBE(SheetShopPage, scrollRect)
    Task<> WillEnter(Args args) override;  // optional argument: the id of a pack, to which the page scrolls

protected:
    void Created() override;
    virtual void LoadPacks() = 0;
    virtual ShopPackElement* FindCard(int packId) = 0;

private:
    Task<> ScrollToPack(int packId);
};

// Bundles or special packs, one below the other.
class SheetShopPacks : public SheetShopPage {
public:
    Ref<ShopPackElement> packElement;
    Ref<Object> emptyObj;
    DESCRIBE(SheetShopPacks, packElement, emptyObj)

protected:
    void Created() override;
    void LoadPacks() override;
    ShopPackElement* FindCard(int packId) override;

private:
    ReusedItems<ShopPackElement> _packs;
};

// Packs of one kind side by side, with the time until they can be bought again.
class ShopPackBlock : public engine::Component {
public:
    ShopResetType resetType = ShopResetType::none;
    Ref<TimeRemainUI> _timeRemainUI;
    Ref<ShopPackElement> _packElement;
    DESCRIBE(ShopPackBlock, resetType, (_timeRemainUI, Optional), _packElement)
    void LoadPacks();
    ShopPackElement* FindCard(int packId);

protected:
    void Created() override { _packs.SetTemplate(*_packElement); }

private:
    ReusedItems<ShopPackElement> _packs;
};

// The shop's page with the packs of the day, those of the week, and gems.
class SheetShopLimited : public SheetShopPage {
public:
    Ref<ShopPackBlock> daily, weekly, gems;
    DESCRIBE(SheetShopLimited, daily, weekly, gems)

protected:
    void LoadPacks() override;
    ShopPackElement* FindCard(int packId) override;
};
