#pragma once
// The player's purse, as he sees it: the counters of gold and gems, money on its way there, and money that he is to see later.
#include <map>
#include <memory>

#include "economy/money_type.h"
#include "economy/resource_item.h"
#include "foundation/ui/ui_service.h"

class ModuleUiItemReward;

// Gold in short, gems in full. A sign hops when there is more of it; a tap says what it is good for.
class MainCurrencyUI : public engine::Component {
public:
    Ref<Text> _goldNumberTxt, _gemNumberTxt;
    Ref<Object> goldTransform, gemTransform;  // the signs
    Ref<engine::Button> _goldBtn, _gemBtn;
    DESCRIBE(MainCurrencyUI, _goldNumberTxt, _gemNumberTxt, _goldBtn, _gemBtn, (goldTransform, Optional), (gemTransform, Optional))
    void Initilize();

private:
    struct Counter {
        BigNumber shown;
        engine::Tween hop;
    };
    void Show(MoneyType type, bool canHop = true);
    std::map<MoneyType, Counter> _counters;
    ISubscription _money;
};

// Keeps money that the player already owns off the counters while this object lives: while the wheel that brought it still turns, for
// example.
class UnseenMoney {
public:
    explicit UnseenMoney(const std::vector<ResourceItem>& rewards);
    UnseenMoney(const UnseenMoney&) = delete;
    ~UnseenMoney();

private:
    std::vector<ResourceItem> _rewards;
};

// One of the coins or gems that fly to the purse. The counter shows its share of the money when it arrives.
class FlyingMoney : public engine::Component {
public:
    Ref<Image> look;
    float scatter = 70, leap = 0.2f, flight = 0.45f;
    DESCRIBE(FlyingMoney, look, scatter, leap, flight)
    void Fly(const ResourceItem& money, engine::Vec2 from, engine::Vec2 to, float delay, bool isHeard);

protected:
    void Disabled() override { _unseen.reset(); }

private:
    std::unique_ptr<UnseenMoney> _unseen;
};

// Gold and gems fly from where they are shown to the purse.
class MoneyFlight : public engine::Component {
public:
    Ref<FlyingMoney> _piece;  // the flying coin that the others are copies of
    int32_t pieces = 6;       // how many fly at most from each cell
    float each = 0.06f;
    DESCRIBE(MoneyFlight, _piece, pieces, each)
    static void From(const std::vector<Ref<ModuleUiItemReward>>& cells);
    static void From(const Object& place, const ResourceItem& money);

protected:
    void Created() override;

private:
    void Send(const ResourceItem& money, engine::Vec2 from);
};
