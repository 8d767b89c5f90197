#include "battle/character/effect_kinds.h"

#include "battle/character/character_behaviour.h"
#include "battle/character/character_state_controller.h"
#include "battle/character/character_stats_bridge.h"
#include "economy/effect_base.h"

using enum EffectType;

namespace {

// Begins or takes back what an effect does. `begins` is also true each time an interval repeats it.
using EffectAction = void (*)(CharacterBridge& owner, const EffectData& effect, bool begins);

struct Kind {
    EffectType type;
    EffectAction act;
    bool repeats = false;       // the effect acts again at each interval
    bool isUndoneAtEnd = true;  // the end of the effect undoes all that it has changed
};

void ChangeStat(CharacterBridge& owner, const EffectData& effect, bool begins) {
    if (begins) owner.CharacterStatsBridge->OnStatEffectBuffAdd(effect);
    else owner.CharacterStatsBridge->OnStatEffectBuffRemove(effect);
}

void ChangePetStat(CharacterBridge& owner, const EffectData& effect, bool begins) {
    if (effect.effectTargetId != 0) Pub(&owner, MessageId::effect_pet_stat_change_active, EffectPetStatChangeMessage{begins, effect});
}

void ShortenCooldowns(CharacterBridge& owner, const EffectData& effect, bool) {
    Pub(&owner, MessageId::effect_cooldown_skill_effect_active, effect);
}

void RegenHealth(CharacterBridge& owner, const EffectData& effect, bool) {
    owner.CharacterStatsBridge->RegenHealthByPercent(effect.effectValue);
}

void ChangeMoveSpeed(CharacterBridge& owner, const EffectData& effect, bool begins) {
    if (begins) owner.CharacterStateController->OnMoveSpeedEffectAdd(effect.effectCalculation, effect.effectValue);
    else owner.CharacterStateController->OnMoveSpeedEffectRemove(effect.effectCalculation, effect.effectValue);
}

void ChangeAttackRange(CharacterBridge& owner, const EffectData& effect, bool begins) {
    if (begins) owner.CharacterBehaviour->OnAttackRangeEffectAdd(effect.effectCalculation, effect.effectValue);
    else owner.CharacterBehaviour->OnAttackRangeEffectRemove(effect.effectCalculation, effect.effectValue);
}

// Only publishes that an effect on the gold of the campaign begins or ends. The gold itself is up to StatCalculator.
void ChangeCampaignGold(CharacterBridge& owner, const EffectData& effect, bool begins) {
    Pub(&owner, MessageId::effect_campaign_gold_earn_active,
        EffectCampaignGoldEarnMessage{begins, effect.effectCalculation, effect.effectValue});
}

void ChangeDodge(CharacterBridge& owner, const EffectData& effect, bool begins) {
    Pub(&owner, MessageId::effect_hero_dodge_active, EffectHeroDodgeMessage{begins, effect.effectCalculation, effect.effectValue});
}

// Tells the pets of one type (dragon, owl …) that the effect changes their stat `Stat`.
template <class Told, MessageId Channel, StatType Stat>
void ChangeStatOfPetType(CharacterBridge& owner, const EffectData& effect, bool begins) {
    EffectData forPet = effect;
    forPet.effectType = pet_stat_change;
    forPet.effectTargetId = static_cast<int32_t>(Stat);
    Pub(&owner, Channel, Told{begins, static_cast<PetType>(effect.effectTargetId), forPet});
}

void DoNothing(CharacterBridge&, const EffectData&, bool) {}

constexpr Kind KINDS[] = {
    {stat_change, ChangeStat},
    {base_stat_change, ChangeStat},
    {pet_stat_change, ChangePetStat},
    {cooldown_all_skills, ShortenCooldowns, true, false},
    {regen_health, RegenHealth, true, false},
    {move_speed, ChangeMoveSpeed, true},
    {attack_range, ChangeAttackRange, true},
    {campaign_gold_earn, ChangeCampaignGold, true},
    {hero_dodge, ChangeDodge, true},
    {boss_battle_time, DoNothing},
    {hero_exp_acquisition, DoNothing},
    {all_skill_change_attack, DoNothing},
    {boss_damaged_change, DoNothing},
    {mini_game_key_replenish, DoNothing},
    {mini_game_key_limit, DoNothing},
    {ore_obtain_amount, DoNothing},
    {research_speed, DoNothing},
    {all_skills_cooldown_change, DoNothing},
    {skill_damage_change, DoNothing},
    {cooldown_longest_skill, ShortenCooldowns, true, false},
    {pet_type_attack_speed_change,
        ChangeStatOfPetType<EffectPetTypeAttackSpeedChangeMessage, MessageId::effect_pet_type_attack_speed_active, StatType::attack_speed>},
    {pet_type_attack_change,
        ChangeStatOfPetType<EffectPetTypeStatChangeMessage, MessageId::effect_pet_type_stat_change_active, StatType::attack>},
    {normal_attack_damage_buff, ChangeStat},
};

// An effect that is described by its row in the table above.
class TableDrivenEffect final : public EffectBase {
public:
    explicit TableDrivenEffect(const Kind& kind) : _kind(kind) {}
    ::EffectType EffectType() const override { return _kind.type; }

protected:
    void OnEnterStatus() override {
        _timesApplied = 0;
        Do();
    }
    void OnIntervalTrigger() override {
        if (_kind.repeats) Do();
    }
    void OnExitStatus() override {
        if (!_kind.isUndoneAtEnd || _timesApplied == 0) return;
        EffectData all = effectData;
        all.effectValue *= static_cast<float>(std::exchange(_timesApplied, 0));
        _kind.act(*ownerCharacterBridge, all, false);
    }

private:
    void Do() {
        ++_timesApplied;
        _kind.act(*ownerCharacterBridge, effectData, true);
    }
    const Kind& _kind;
    int _timesApplied = 0;
};

}  // namespace

void RegisterEffectKinds() {
    for (const Kind& kind : KINDS) EffectHelper::AddKind(kind.type, [&kind] { return std::make_unique<TableDrivenEffect>(kind); });
}
