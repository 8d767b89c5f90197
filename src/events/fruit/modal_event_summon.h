#pragma once
#include "engine/tween.h"
#include "events/fruit/event_summon_service.h"
#include "uikit/bonus_bar.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/reused_items.h"

// One of the day's fruits; its place stays when it is gone. A company may hang up figures that play instead of pictures.
class EventSummonFruit : public engine::Component {
public:
    std::string idleAnim = "idle", actionAnim = "action", picture;  // {0}: its number
    std::vector<std::string> skins;                                 // of the figures, one after the other
    Ref<engine::PuppetView> figure;
    Ref<Image> icon;
    Ref<Button> button;
    Ref<Object> stem;  // what is left of it
    DESCRIBE(EventSummonFruit, idleAnim, actionAnim, picture, skins, (figure, Optional), (icon, Optional), (stem, Optional), button)
    void Initialize(int id, bool isClaimed, std::function<void(EventSummonFruit&)> onClick);
    int Id() const { return _id; }
    void Open();
    void SetClaimed(bool isClaimed);
    bool IsOpening() const { return IsActive() && (_punch.IsRunning() || (_plays && !figure->Player().IsDone(0))); }

private:
    int _id = 0;
    bool _plays = false;
    engine::Tween _punch;
};

// The page of all three companies that bring fruit; its template says whose it is.
class ModalEventSummon : public Modal {
public:
    std::string event;
    std::string pickColor = "#00FF00", notEnoughColor = "#FF0000", colorWhiteHex = "#FFFFFF";
    Ref<EventSummonFruit> fruitSample;
    Ref<Text> summonExchangeTxt;
    Ref<Object> letSummonObj, pickAllFruitObj, blockClick;
    Ref<BaseButtonUI> summonBtn, pickFruitBtn, cheatBtn;
    Ref<BonusBar> wealthyBar;
    Ref<TimeRemainUI> timeRemainUI;
    DESCRIBE(ModalEventSummon, event, pickColor, notEnoughColor, colorWhiteHex, fruitSample, summonExchangeTxt, letSummonObj,
        pickAllFruitObj, blockClick, summonBtn, pickFruitBtn, cheatBtn, wealthyBar, timeRemainUI)
    Task<> Initialize(Args args) override;

protected:
    void Created() override;

private:
    FruitEventService& Service() const {
        return FruitEventService::Of(engine::EnumValue<EventType>(event).value_or(EventType::event_summon));
    }
    void LoadFruits();
    void LoadButtons();
    void LoadWealthyBar();
    void OnClickedPickFruit(EventSummonFruit& fruit);
    void OnClickedPickRandomFruit();
    static Task<> ShowFruit(Ref<ModalEventSummon> page, Ref<EventSummonFruit> fruit, std::vector<ResourceItem> rewards);
    ReusedItems<EventSummonFruit> _fruits;
};
