#pragma once
// A game whose player holds what a test gives him.
#include "economy/effect_service.h"
#include "economy/money_service.h"
#include "economy/player_stats_service.h"
#include "foundation/localize_service.h"
#include "support/game_test.h"
#include "support/record_events.h"

class EconomyTest : public testing::Test {
protected:
    EconomyTest() { LocalizeService::Initialize().Forget(); }

    static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
    static PlayerStatsService& PlayerStats() { return PlayerService::Of<PlayerStatsService>(); }
    static BigNumber ToBigNumber(double amount) { return {UnitType::normal, amount}; }

    // Sets the bonuses of one source, as its feature would.
    void SetEffects(EffectSource source, EffectList effects) {
        _effects[source] = std::move(effects);
        EffectService::SetSource(source, [this, source]() -> const EffectList& { return _effects[source]; });
        PlayerService::Of<EffectService>().ReloadEffectSource(source);
    }
    static EffectData Bonus(EffectType type, float value, int targetId = 0, EffectTarget target = EffectTarget::hero) {
        return {type, value, CalculationType::multiply_add, target, EffectConstant::DURATION_ENDLESS, 0, targetId};
    }
    static EffectData StatBonus(StatType stat, float value) { return Bonus(EffectType::stat_change, value, static_cast<int>(stat)); }

    // How often a message came, from now on.
    template <class E>
    std::shared_ptr<int> CountMessages(E message) {
        auto count = std::make_shared<int>(0);
        Sub(this, message, [count](const Message&) { ++*count; });
        return count;
    }

    GameTest _game;
    // The analytics events so far, each with its first parameter: "spend_resource enhance_stat".
    const std::vector<std::string>& _analyticsEvents = RecordEvents(
        [](std::string_view event, const auto& parameters) { return std::string(event) + " " + parameters.at(0).second.AsText(); });

private:
    std::map<EffectSource, EffectList> _effects;
};
