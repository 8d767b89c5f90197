// His purse at the end of the day: what he has of each currency, and what came in and was spent today. And the places that still carry a
// red dot when he is through with everything.
#include <map>

#include "economy/money_service.h"
#include "foundation/singleton.h"
#include "playcurve/feature_player.h"
#include "uikit/notification_service.h"

namespace {

class Purse : public FeaturePlayer {
public:
    Purse() {
        Sub(this, MessageId::money_use, [](const Message& m) {
            const auto& spent = m.As<MoneyMessage>();
            _today[spent.type].spent += spent.value.GetValueInDouble();
        });
    }

private:
    struct Day {
        double before = 0, spent = 0;
    };
    static std::string Short(double value) { return BigNumber(UnitType::normal, value).GetValueTextInNormal(); }

    std::string Tell() override {
        std::string told = "purse";
        for (const auto& type : engine::EnumMembers<MoneyType>()) {
            const auto money = static_cast<MoneyType>(type.value);
            if (money == MoneyType::none) continue;
            auto& [before, spent] = _today[money];
            const double now = PlayerService::Of<MoneyService>().GetMoney(money).GetValueInDouble();
            if (now > 0 || spent > 0) told += fmt::format("  {} {} (+{} -{})", type.name, Short(now), Short(now - before + spent), Short(spent));
            before = now, spent = 0;
        }
        std::string dots;
        for (const auto& place : NotificationService::Places())
            if (Singleton::Of<NotificationService>().CheckCanShowNotification(place.type) == ShowNotificationType::dot) dots += fmt::format(" {}", engine::EnumName(place.type));
        return dots.empty() ? told : told + "\n          dots" + dots;
    }
    static inline std::map<MoneyType, Day> _today;
};
const TakesPart<Purse> purse;

}  // namespace
