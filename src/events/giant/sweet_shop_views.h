#pragma once
#include "events/giant/event_angry_giant_service.h"
#include "uikit/countdown.h"
#include "uikit/reused_items.h"

// One of the goods that the sweet shop offers today. The price is red while the player cannot pay it; a tap then tells where to get candy.
class UIEventAngryGiantShopElement : public DayStallElement {
public:
    DESCRIBE(UIEventAngryGiantShopElement)
    void InitData(const EventAngryGiant::PlayerEventAngryGiantShopItem& slot);
};

// The hero whom only the sweet shop sells.
class EventAngryGiantShopHero : public engine::Component {
public:
    Ref<engine::PuppetView> figure;
    Ref<Text> nameTxt;
    Ref<Button> previewBtn;
    Ref<SpentButtonUI> buyBtn;
    Ref<Object> soldOut;
    DESCRIBE(EventAngryGiantShopHero, figure, nameTxt, previewBtn, buyBtn, soldOut)
    void SetData();
};

// The page of the sweet shop.
class ModalEventAngryGiantShop : public Modal {
public:
    Ref<EventAngryGiantShopHero> eventAngryGiantShopHero;
    Ref<UIEventAngryGiantShopElement> shopItemSample;  // copied for each thing on offer
    Ref<TimeRemainUI> timeRemain;
    Ref<BaseButtonUI> refreshBtn;
    Ref<AdsButtonUI> refreshByAdBtn;
    DESCRIBE(ModalEventAngryGiantShop, eventAngryGiantShopHero, shopItemSample, timeRemain, refreshBtn, refreshByAdBtn)
    Task<> Initialize(Args args) override;

private:
    void Load();
    void UpdateRefreshButtons();
    void Refresh();
    ReusedItems<UIEventAngryGiantShopElement> _shopItems;
};
