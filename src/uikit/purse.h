#pragma once
// The counters of gold and gems on the home screen, the coins and gems that fly to them, and money that they do not show yet.
#include <map>
#include <memory>

#include "economy/money_type.h"
#include "economy/resource_item.h"
#include "foundation/ui/ui_service.h"

class ModuleUiItemReward;

// The counters: gold in short, as "1.2K", and gems in full. An icon hops when its amount grows, and a tap on it explains the currency.
class MainCurrencyUI : public engine::Component {
public:
    Ref<Text> _goldNumberTxt, _gemNumberTxt;
    Ref<Object> goldTransform, gemTransform;  // the icons
    Ref<engine::Button> _goldBtn, _gemBtn;    // open a page that explains the currency
    DESCRIBE(MainCurrencyUI, _goldNumberTxt, _gemNumberTxt, _goldBtn, _gemBtn, (goldTransform, Optional), (gemTransform, Optional))
    void Initilize();

private:
    struct Counter {
        BigNumber shown;
        engine::Tween hop;
    };
    void Show(MoneyType type, bool canHop = true);
    std::map<MoneyType, Counter> _counters;
    ISubscription _moneySubscription;
};

// Keeps money that the player already owns off the counters while this object lives: while the wheel that brought it still turns, for
// example.
class MoneyHiddenFromCounters {
public:
    explicit MoneyHiddenFromCounters(const std::vector<ResourceItem>& rewards);
    MoneyHiddenFromCounters(const MoneyHiddenFromCounters&) = delete;
    ~MoneyHiddenFromCounters();

private:
    std::vector<ResourceItem> _rewards;
};

// One of the coins or gems that fly to a counter, which shows this part of the money when the coin arrives.
class FlyingMoney : public engine::Component {
public:
    Ref<Image> look;
    float scatter = 70, leap = 0.2f, flight = 0.45f;  // how far a coin first leaps aside; seconds of that leap and of the flight
    DESCRIBE(FlyingMoney, look, scatter, leap, flight)
    void Fly(const ResourceItem& money, engine::Vec2 from, engine::Vec2 to, float delay, bool isHeard);

protected:
    void Disabled() override { _moneyHiddenFromCounters.reset(); }

private:
    std::unique_ptr<MoneyHiddenFromCounters> _moneyHiddenFromCounters;
};

// Lets gold and gems fly from a list of rewards, or from another place on the screen, to the counters.
class MoneyFlight : public engine::Component {
public:
    Ref<FlyingMoney> _piece;  // the flying coin that the others are copies of
    int32_t pieces = 6;       // how many coins fly at most for one reward
    float each = 0.06f;       // seconds between two coins of the same reward
    DESCRIBE(MoneyFlight, _piece, pieces, each)
    static void FlyFrom(const std::vector<Ref<ModuleUiItemReward>>& cells);
    static void FlyFrom(const Object& place, const ResourceItem& money);

protected:
    void Created() override;

private:
    void Send(const ResourceItem& money, engine::Vec2 from);
};
