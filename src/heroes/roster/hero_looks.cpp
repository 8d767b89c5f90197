#include "heroes/roster/hero_looks.h"

#include "foundation/localize_service.h"
#include "foundation/rarity_enum.h"

using engine::EnumName;

// The highest heroes stand beside the highest of all other things.
static RarityEnum RarityOf(HeroRarityType rarity) {
    static constexpr RarityEnum ranks[] = {RarityEnum::epic, RarityEnum::legendary, RarityEnum::mythic, RarityEnum::exotic};
    return ranks[static_cast<size_t>(rarity)];
}

std::string HeroLooks::Icon(int heroId) { return "icon_hero/" + std::to_string(heroId); }
std::string HeroLooks::SkillIcon(int heroId) { return "icon_hero/hero_skill_" + std::to_string(heroId); }
std::string HeroLooks::Holder(HeroRarityType rarity) { return "box_rarity/" + std::string(EnumName(RarityOf(rarity))); }
std::string HeroLooks::Seal(HeroRarityType rarity) { return "icon_rarity/" + std::string(EnumName(rarity)); }
std::string HeroLooks::ClassIcon(WorldLandClass heroClass) { return "icon_world_land_class/" + std::string(EnumName(heroClass)); }
std::string HeroLooks::EffectIcon(EffectType effect, int targetId) {
    std::string name = "icon_mastery/" + std::string(EnumName(effect));
    return effect == EffectType::normal_attack_damage_buff ? name : name + "_" + std::string(EnumName(static_cast<StatType>(targetId)));
}
std::string HeroLooks::Name(int heroId) { return LocalizeService::GetLocalizedString("hero_name_" + std::to_string(heroId)); }
std::string HeroLooks::Story(int heroId) { return LocalizeService::GetLocalizedString("hero_story_" + std::to_string(heroId)); }

void HeroLooks::ShowRarity(engine::Text& text, HeroRarityType rarity) {
    static constexpr uint32_t inks[] = {0x8553d6, 0xc9761c, 0xc8344b, 0x2a8f9c};  // dark enough for cream paper
    text.Set(LocalizeService::GetLocalizedString(EnumName(RarityOf(rarity))));
    text.color = engine::Color::FromHex(inks[static_cast<size_t>(rarity)]);
}

void HeroLooks::ShowFigure(engine::PuppetView& figure, int heroId) {
    const bool isKnown = figure.SetPuppet("character_spine_" + std::to_string(heroId));
    figure.Owner().SetActive(isKnown);
    if (isKnown && !figure.Player().IsPlaying(0, "idle")) figure.Player().Play(0, "idle", true);
}
