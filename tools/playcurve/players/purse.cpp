// Prints how much of each currency the player has at the end of a day, has earned and has spent. In a month at least a third of what comes in has to
// be spent.
#include <map>

#include "economy/money_service.h"
#include "playcurve/feature_player.h"

namespace {

// Reports the player's money. Unlike other FeaturePlayers it does nothing in the game.
class MoneyReport : public FeaturePlayer {
public:
    MoneyReport() {
        Sub(this, MessageId::money_use,
            [](const Message& m) { _flows[m.As<MoneyMessage>().type].spent += m.As<MoneyMessage>().value.GetValueInDouble(); });
    }

private:
    // How much of one currency the player has earned and spent.
    struct Flow {
        double before = 0, spent = 0, spentInMonth = 0, earnedInMonth = 0;  // before: what the player had at the end of the last day
    };
    static constexpr double kUnusedAboveDaysOfIncome = 5;  // days of income: a currency of which the player has more counts as unused
    static std::string FormatShort(double value) { return BigNumber(UnitType::normal, value).GetValueTextInNormal(); }

    std::string DescribeProgress() override {
        std::string told = "purse", unused;
        ++_day;
        for (const auto& type : engine::EnumMembers<MoneyType>()) {
            if (type.value == static_cast<int>(MoneyType::none)) continue;
            Flow& flow = _flows[static_cast<MoneyType>(type.value)];
            const double now = PlayerService::Of<MoneyService>().GetMoney(static_cast<MoneyType>(type.value)).GetValueInDouble();
            const double came = now - std::exchange(flow.before, now) + flow.spent;
            if (now > 0 || flow.spent > 0)
                told += fmt::format("  {} {} (+{} -{})", type.name, FormatShort(now), FormatShort(came), FormatShort(flow.spent));
            flow.earnedInMonth += came;
            if (const double days = now * _day / flow.earnedInMonth; now > 10 && days > kUnusedAboveDaysOfIncome)
                unused += fmt::format("  {} {:.0f} days", type.name, days);
            flow.spentInMonth += std::exchange(flow.spent, 0);
        }
        return told + (unused.empty() ? "" : "\n          unused" + unused);
    }
    std::vector<std::string> FindMissedMonthlyGoals() override {
        std::vector<std::string> broken;
        _day = 0;
        for (auto& [type, flow] : _flows)
            if (const double came = std::exchange(flow.earnedInMonth, 0), spent = std::exchange(flow.spentInMonth, 0); spent < came / 3)
                broken.push_back(fmt::format("a third of each currency is spent in a month, but of {} {} only {}", FormatShort(came),
                    engine::EnumName(type), FormatShort(spent)));
        return broken;
    }
    static inline std::map<MoneyType, Flow> _flows;
    static inline int _day = 0;  // of the month
};
const RegisterFeaturePlayer<MoneyReport> moneyReport;

}  // namespace
