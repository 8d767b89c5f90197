#pragma once
#include "engine/tween.h"
#include "events/fruit/event_summon_service.h"
#include "uikit/bonus_bar.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/reused_items.h"

// One of the day's fruits. Its place stays when the fruit has been picked. The template shows fruits as animated figures or as pictures.
class EventSummonFruit : public engine::Component {
public:
    std::string idleAnim = "idle", actionAnim = "action", picture;  // picture: the sprite's name, with {0} for the fruit's number
    std::vector<std::string> skins;                                 // skins of the figures, used in turn
    Ref<engine::PuppetView> figure;
    Ref<Image> icon;
    Ref<Button> button;
    Ref<Object> stem;  // stays when the fruit has been picked
    DESCRIBE(EventSummonFruit, idleAnim, actionAnim, picture, skins, (figure, Optional), (icon, Optional), (stem, Optional), button)
    void Initialize(int id, bool isClaimed, std::function<void(EventSummonFruit&)> onClick);
    int Id() const { return _id; }
    void Open();
    void SetClaimed(bool isClaimed);
    bool IsOpening() const { return IsActive() && (_punch.IsRunning() || (_hasStartedOpeningClip && !figure->Player().IsDone(0))); }

private:
    int _id = 0;
    bool _hasStartedOpeningClip = false;
    engine::Tween _punch;
};

// The page of all three fruit events; its template says which one.
class ModalEventSummon : public Modal {
public:
    std::string event;
    // Colours in summonExchangeTxt: of today's pulls when a fruit can be picked and when not, and of the pulls that the next fruit takes.
    std::string pickColor = "#00FF00", notEnoughColor = "#FF0000", colorWhiteHex = "#FFFFFF";
    Ref<EventSummonFruit> fruitSample;                      // copied for each fruit on the page
    Ref<Text> summonExchangeTxt;                            // today's pulls, and how many the next fruit takes
    Ref<Object> letSummonObj, pickAllFruitObj, blockClick;  // shown while fruits are left, when all are picked, while one opens
    Ref<BaseButtonUI> summonBtn, pickFruitBtn, cheatBtn;    // summonBtn: leads to the shop's summons; pickFruitBtn: opens a random fruit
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
    void LoadChestBar();
    void OnClickedPickFruit(EventSummonFruit& fruit);
    void OnClickedPickRandomFruit();
    static Task<> ShowFruit(Ref<ModalEventSummon> page, Ref<EventSummonFruit> fruit, std::vector<ResourceItem> rewards);
    ReusedItems<EventSummonFruit> _fruits;
};
