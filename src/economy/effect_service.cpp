#include "economy/effect_service.h"

#include <algorithm>

#include "foundation/singleton.h"

using enum EffectSource;

namespace {

// The order in which the bonuses of one type are listed.
constexpr std::array READ_ORDER = {WEAPON, SKILL, PET, COLLECTION, RELIC, ALCHEMY, HERO, MASTERY, ASCENSION, TRAIT, TRAIT_SYNERGY, BLESSING,
    AD_VIP, RING, ZODIAC, ZODIAC_LEVEL, ARTIFACT};

// A message after which the bonuses of a source are read again.
struct SourceReloadTrigger {
    MessageId message;
    EffectSource source;
};
using enum MessageId;
constexpr SourceReloadTrigger SOURCE_RELOAD_TRIGGERS[] = {
    {gear_new_owned, WEAPON},
    {gear_equipped_change, WEAPON},
    {gear_weapon_enhanced, WEAPON},
    {gear_armor_enhanced, WEAPON},
    {gear_weapon_fused, WEAPON},
    {gear_armor_fused, WEAPON},
    {skill_new_owned, SKILL},
    {skill_enhanced, SKILL},
    {skill_fused, SKILL},
    {pet_new_owned, PET},
    {pet_enhanced, PET},
    {pet_fused, PET},
    {linking_enhance, COLLECTION},
    {relic_unlock_new, RELIC},
    {relic_enhance_success, RELIC},
    {relic_skill_change_effect, RELIC},
    {research_buff_learned, ALCHEMY},
    {hero_owned_effect_unlock, HERO},
    {mastery_buff_learned, MASTERY},
    {mastery_reset_point, MASTERY},
    {ascension_reset_point, ASCENSION},
    {ascension_buff_learned, ASCENSION},
    {trait_buff_change, TRAIT},
    {trait_buff_change, TRAIT_SYNERGY},
    {booster_trigger_change, BLESSING},
    {booster_vip_level_up, AD_VIP},
    {ring_equipped_change, RING},
    {ring_equipped_enhanced, RING},
    {zodiac_level_change, ZODIAC_LEVEL},
    {zodiac_equip_change, ZODIAC},
    {zodiac_star_level_change, ZODIAC},
    {artifact_unlock_new, ARTIFACT},
    {artifact_enhance_success, ARTIFACT},
    {artifact_skill_change_effect, ARTIFACT},
};

}  // namespace

std::map<EffectSource, EffectService::Source>& EffectService::Sources() { return Singleton::Of<std::map<EffectSource, Source>>(); }

void EffectService::Initialize() {
    ReadAllSources();
    for (const SourceReloadTrigger& change : SOURCE_RELOAD_TRIGGERS)
        Listen(change.message, [this, source = change.source](const Message&) { ReloadEffectSource(source); });
}

void EffectService::ReadAllSources() {
    for (const EffectSource source : READ_ORDER) Read(source);
    IndexByType();
}

// Called when the player has chosen another copy of his saved game. Some features load it only after this service, so their bonuses are
// read a frame later.
void EffectService::UpdatePlayerCollection() { ReadAllSourcesInNextFrame().Forget(); }

engine::Task<> EffectService::ReadAllSourcesInNextFrame() {
    co_await engine::NextFrame(engine::Game::Current().Forever());
    ReadAllSources();
    Pub(this, effect_passive_changed);
}

void EffectService::Read(EffectSource source) {
    EffectList& own = _createdLists[static_cast<size_t>(source)];
    const auto found = Sources().find(source);
    AllEffects.Set(source, found == Sources().end() ? &own : found->second(own));
}

void EffectService::IndexByType() {
    _effectByTypeMap.clear();
    for (const EffectSource source : READ_ORDER)
        for (const EffectData& effect : *AllEffects[source]) _effectByTypeMap[effect.effectType].push_back(effect);
}

void EffectService::ReloadEffectSource(EffectSource source) {
    if (source != ADVANCE_ATTACK) Read(source);
    IndexByType();
    Pub(this, effect_passive_changed);
}

EffectList EffectService::GetEffectData(EffectType type) const {
    const auto found = _effectByTypeMap.find(type);
    return found == _effectByTypeMap.end() ? EffectList() : found->second;
}

EffectList EffectService::GetEffectData(EffectTarget target, EffectType type) const {
    EffectList effects = GetEffectData(type);
    std::erase_if(effects, [target](const EffectData& effect) { return effect.effectTarget != target; });
    return effects;
}
