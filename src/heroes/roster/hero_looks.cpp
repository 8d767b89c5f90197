#include "heroes/roster/hero_looks.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"

using engine::EnumName;

// Heroes have four rarities, all other things seven. The heroes' rarities are shown as the upper four of the seven.
static RarityEnum RarityOf(HeroRarityType rarity) {
    static constexpr RarityEnum ranks[] = {RarityEnum::epic, RarityEnum::legendary, RarityEnum::mythic, RarityEnum::exotic};
    return ranks[static_cast<size_t>(rarity)];
}

const engine::Sprite* HeroLooks::RarityFrame(HeroRarityType rarity) { return LoadSpriteService::LoadHolderRaritySprite(RarityOf(rarity)); }
const engine::Sprite* HeroLooks::EffectIcon(EffectType effect, int targetId) {
    return LoadSpriteService::LoadMasteryNodeIcon(effect, static_cast<StatType>(targetId));
}
std::string HeroLooks::Name(int heroId) { return LocalizeService::GetLocalizedString("hero_name_" + std::to_string(heroId)); }
std::string HeroLooks::Story(int heroId) { return LocalizeService::GetLocalizedString("hero_story_" + std::to_string(heroId)); }

void HeroLooks::ShowRarity(engine::Text& text, HeroRarityType rarity) {
    static constexpr uint32_t inks[] = {0x8553d6, 0xc9761c, 0xc8344b, 0x2a8f9c};  // the colours of the rarities' names
    text.Set(LocalizeService::GetLocalizedString(EnumName(RarityOf(rarity))));
    text.color = engine::Color::FromHex(inks[static_cast<size_t>(rarity)]);
}

void HeroLooks::ShowFigure(engine::PuppetView& figure, int heroId) {
    const bool isKnown = figure.SetPuppet("character_spine_" + std::to_string(heroId));
    figure.Owner().SetActive(isKnown);
    if (isKnown && !figure.Player().IsPlaying(0, "idle")) figure.Player().Play(0, "idle", true);
}
