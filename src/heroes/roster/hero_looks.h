#pragma once
#include <string>

#include "engine/widgets.h"
#include "heroes/hero_config_data.h"

// How a hero is shown in lists and on pages.
namespace HeroLooks {
std::string Icon(int heroId);
std::string SkillIcon(int heroId);
std::string Holder(HeroRarityType rarity);       // the frame of his card
std::string Seal(HeroRarityType rarity);         // his letter: A to SSS
std::string ClassIcon(WorldLandClass heroClass);
std::string EffectIcon(EffectType effect, int targetId);
std::string Name(int heroId);
std::string Story(int heroId);
void ShowRarity(engine::Text& text, HeroRarityType rarity);  // its name in its colour
void ShowFigure(engine::PuppetView& figure, int heroId);     // at rest; hidden when there is no such puppet
}  // namespace HeroLooks
