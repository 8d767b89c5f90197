#pragma once
#include "battle/character/character_behaviour.h"
#include "battle/character/character_damage_bridge.h"
#include "battle/character/character_effect_bridge.h"
#include "battle/character/character_spine_bridge.h"
#include "battle/character/character_state_controller.h"
#include "economy/effect_service.h"
#include "economy/player_stats_service.h"
#include "foundation/pool_service.h"
#include "foundation/singleton.h"
#include "support/arena.h"
#include "support/game_test.h"

// A game with an arena, and a player whose lasting bonuses the test chooses. Unless it chooses others, the hero's critical chance is 0.
class Fight : public testing::Test {
protected:
    Fight() {
        bonuses = {LastingStatBonus(StatType::critical_chance, -1)};
        EffectService::SetSource(EffectSource::TRAIT, [this]() -> const EffectList& { return bonuses; });
    }
    Arena& Stage() {
        if (!_arena) _arena = std::make_unique<Arena>(game.Game());
        return *_arena;
    }
    CharacterBridge& Hero() { return Stage().Hero(); }

    static EffectData LastingStatBonus(
        StatType stat, float value, EffectTarget target = EffectTarget::hero, CalculationType calculation = CalculationType::multiply_add) {
        return {EffectType::stat_change, value, calculation, target, EffectConstant::DURATION_ENDLESS, 0, static_cast<int>(stat)};
    }
    void SetBonuses(EffectList list) {
        bonuses = std::move(list);
        Pub(this, MessageId::trait_buff_change);
    }
    static double Health(CharacterBridge& who) { return who.CharacterStatsBridge->GetCurrentHealth().GetValueInDouble(); }
    static double Stat(CharacterBridge& who, StatType stat) {
        return who.CharacterStatsBridge->CurrentStats().GetStat(stat).GetValueInDouble();
    }
    template <class T>
    std::vector<T*> All() {
        std::vector<T*> found;
        game.Game().World().GetAllBelow(found, false);
        return found;
    }

    GameTest game;
    EffectList bonuses;

private:
    std::unique_ptr<Arena> _arena;
};
