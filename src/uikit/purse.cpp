#include "uikit/purse.h"

#include <cmath>

#include "economy/money_service.h"
#include "engine/random.h"
#include "engine/sound.h"
#include "foundation/load_sprite_service.h"
#include "foundation/pool_service.h"
#include "foundation/questions.h"
#include "playerdata/player_service.h"
#include "uikit/rewards.h"

using engine::Unscaled, engine::Vec2;

namespace {
// Money that the player already owns, but that the counters do not show yet.
struct AmountsHiddenFromCounters {
    std::map<MoneyType, BigNumber> money;
};
struct ActiveMoneyFlight {  // the widget that lets won gold and gems fly to the counters at the top of the screen
    Ref<MoneyFlight> flight;
};
}  // namespace

static bool IsGoldOrGems(const ResourceItem& item) {
    return item.ResourceType == ResourceType::money &&
           (item.ResourceId == static_cast<int>(MoneyType::gold) || item.ResourceId == static_cast<int>(MoneyType::gem));
}

// ---------------------------------------------------------------- the counters

MoneyHiddenFromCounters::MoneyHiddenFromCounters(const std::vector<ResourceItem>& rewards) : _rewards(rewards) {
    std::erase_if(_rewards, [](const ResourceItem& reward) { return reward.ResourceType != ResourceType::money; });
    for (const ResourceItem& reward : _rewards) {
        const auto type = static_cast<MoneyType>(reward.ResourceId);
        BigNumber& unseen = Singleton::Of<AmountsHiddenFromCounters>().money[type];
        unseen = unseen + reward.ResourceBigNumber;
        Pub(this, MessageId::money_change, type);
    }
}

MoneyHiddenFromCounters::~MoneyHiddenFromCounters() {
    for (const ResourceItem& reward : _rewards) {
        const auto type = static_cast<MoneyType>(reward.ResourceId);
        BigNumber& unseen = Singleton::Of<AmountsHiddenFromCounters>().money[type];
        unseen = unseen - reward.ResourceBigNumber;
        Pub(this, MessageId::money_change, type);
    }
}

void MainCurrencyUI::Initilize() {
    _moneySubscription.Unsubscribe();
    _moneySubscription = Sub(this, MessageId::money_change, [this](const Message& m) { Show(m.As<MoneyType>()); });
    for (const auto& [button, money] : {std::pair(_goldBtn, MoneyType::gold), {_gemBtn, MoneyType::gem}})
        button->onClick = [money] { Asked().showPreview(ResourceType::money, static_cast<int>(money), false, false); };
    Show(MoneyType::gem, false);
    Show(MoneyType::gold, false);
}

void MainCurrencyUI::Show(MoneyType type, bool canHop) {
    if (type != MoneyType::gold && type != MoneyType::gem) return;
    const bool isGold = type == MoneyType::gold;
    const BigNumber owned = PlayerService::Of<MoneyService>().GetMoney(type),
                    unseen = Singleton::Of<AmountsHiddenFromCounters>().money[type];
    const BigNumber amount = owned > unseen ? owned - unseen : BigNumber();  // the player may have spent the unseen money already
    Text& text = isGold ? *_goldNumberTxt : *_gemNumberTxt;
    text.Set(isGold ? amount.GetValueTextInNormal() : std::to_string(amount.GetValueInInteger()));
    Counter& counter = _counters[type];
    const bool isMore = amount > std::exchange(counter.shown, amount);
    const Ref<Object>& sign = isGold ? goldTransform : gemTransform;
    if (canHop && isMore && sign && !counter.hop.IsRunning()) counter.hop = engine::Punch(*sign, {0.22f, 0.22f}, Unscaled{0.18}, 1);
}

// ---------------------------------------------------------------- on its way

// Lets a coin or gem fly to a counter, which shows this money from then on. isHeard: whether the arrival makes a sound.
void FlyingMoney::Fly(const ResourceItem& money, Vec2 from, Vec2 to, float delay, bool isHeard) {
    _moneyHiddenFromCounters = std::make_unique<MoneyHiddenFromCounters>(std::vector{money});
    look->SetSprite(LoadSpriteService::LoadIcon(money.ResourceType, money.ResourceId));
    Object& piece = Owner();
    piece.SetWorldPosition(to);
    const Vec2 purse = piece.Position();
    piece.SetWorldPosition(from);
    piece.SetScale(0);
    auto& chance = GetGame().GetRandom();
    const Vec2 aside = piece.Position() + Vec2(chance.Range(-1.f, 1.f), chance.Range(-0.4f, 1.f)) * scatter;
    engine::ScaleTo(piece, {1, 1}, Unscaled{leap}, {.delay = delay});
    engine::MoveTo(piece, aside, Unscaled{leap}, {.delay = delay}).Then([this, purse, isHeard] {
        engine::MoveTo(Owner(), purse, Unscaled{flight}, {.ease = engine::EaseType::QuadraticEaseIn}).Then([this, isHeard] {
            if (isHeard) GetGame().GetSound().PlayInterfaceSound("purse");
            SingleBehaviour::Of<PoolService>().DeSpawn(this);
        });
    });
}

void MoneyFlight::Created() {
    Singleton::Of<ActiveMoneyFlight>().flight = this;
    _piece->Owner().SetActive(false);
}

void MoneyFlight::FlyFrom(const std::vector<Ref<ModuleUiItemReward>>& cells) {
    for (const auto& cell : cells)
        if (cell->Owner().IsActive()) FlyFrom(cell->Owner(), cell->ResourceItem());
}

void MoneyFlight::FlyFrom(const Object& place, const ResourceItem& money) {
    const auto& flight = Singleton::Of<ActiveMoneyFlight>().flight;
    if (flight && flight->IsActive() && IsGoldOrGems(money)) flight->Send(money, place.WorldPlace() * place.LocalRect().Center());
}

void MoneyFlight::Send(const ResourceItem& money, Vec2 from) {
    const Vec2 to = money.ResourceId == static_cast<int>(MoneyType::gold) ? Asked().goldCounter() : Asked().gemCounter();
    const int count =
        money.ResourceBigNumber >= BigNumber(UnitType::normal, pieces) ? pieces : std::max(1, money.ResourceBigNumber.GetValueInInteger());
    BigNumber share = money.ResourceBigNumber / count, left = money.ResourceBigNumber;
    share.ChangeUnitValue(UnitType::normal, std::floor(share.GetUnit(UnitType::normal)));
    for (int i = 0; i < count; ++i) {
        Object* piece = SingleBehaviour::Of<PoolService>().Spawn(_piece->Owner(), &Owner());
        if (!piece) return;
        ResourceItem part = money;
        part.ResourceBigNumber = i + 1 < count ? share : left;
        left = left - share;
        piece->Get<FlyingMoney>()->Fly(part, from, to, each * static_cast<float>(i), i == 0);
    }
}
