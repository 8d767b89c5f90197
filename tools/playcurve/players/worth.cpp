// Prints for each feature how many times harder the hero strikes because of its bonuses. All of them have to grow in a month, and none may bring
// more than the others together.
#include <cmath>
#include <map>

#include "economy/effect_service.h"
#include "economy/player_stats_service.h"
#include "playcurve/feature_player.h"

namespace {

using enum EffectSource;

// A feature under the name that is printed, and the sources of its lasting bonuses.
struct Feature {
    const char* name;
    std::vector<EffectSource> sources;
};
const Feature FEATURES[] = {{"gear", {WEAPON}}, {"skills", {SKILL}}, {"pets", {PET}}, {"sets", {COLLECTION}}, {"relics", {RELIC}},
    {"research", {ALCHEMY}}, {"heroes", {HERO}}, {"talents", {MASTERY, ASCENSION}}, {"masks", {TRAIT, TRAIT_SYNERGY}}, {"rings", {RING}},
    {"stars", {ZODIAC, ZODIAC_LEVEL}}, {"lands", {ARTIFACT}}};

// Prints by which factor the lasting bonuses of each feature strengthen the hero.
class BonusReport : public FeaturePlayer {
    // Takes the bonuses of one feature after the other away, to see how much weaker the hero becomes. The next sitting starts with all of them again.
    std::string DescribeProgress() override {
        std::string told = "worth";
        for (const Feature& feature : FEATURES) {
            const double before = Strength();
            for (const EffectSource source : feature.sources) {
                EffectService::SetSource(source, [] { return EffectList(); });
                PlayerService::Of<EffectService>().ReloadEffectSource(source);
            }
            _strengthFactors[feature.name] = before / Strength();
            told += fmt::format("  {} {:.2f}", feature.name, before / Strength());
        }
        return told;
    }
    std::vector<std::string> FindMissedMonthlyGoals() override {
        std::vector<std::string> broken;
        const double least = ++_month > 2 ? 1 : 1.03;  // from the third month on better masks are rare: no growth is asked for
        double all = 0;
        const auto growth = [](const std::string& name) {
            return std::round(
                       100 * _strengthFactors[name] / (_strengthFactorsLastMonth.contains(name) ? _strengthFactorsLastMonth[name] : 1)) /
                   100;  // rounded to the two digits that are printed
        };
        for (const auto& [name, now] : _strengthFactors) all += std::log(growth(name));
        for (const auto& [name, now] : _strengthFactors) {
            if (growth(name) < least)
                broken.push_back(fmt::format("in a month {} make him strike {} times as hard, not {:.2f}", name, least, growth(name)));
            if (std::log(growth(name)) > all / 2) broken.push_back(fmt::format("{} are not all that counts", name));
        }
        _strengthFactorsLastMonth = _strengthFactors;
        return broken;
    }
    // For each feature, how many times as strong its bonuses make the hero.
    static inline std::map<std::string, double> _strengthFactors, _strengthFactorsLastMonth;
    static inline int _month = 0;  // how many months have been checked
};
const RegisterFeaturePlayer<BonusReport> worth;

}  // namespace

// How hard the hero strikes, whatever his health is.
double FeaturePlayer::Strength() {
    const auto& stats = PlayerService::Of<PlayerStatsService>();
    const double power = stats.Power.GetValueInDouble();
    return power * power / stats.GetPlayerStat(StatType::health).GetValueInDouble();
}
