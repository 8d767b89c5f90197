#pragma once
#include <string>

#include "economy/hero_config_data.h"
#include "engine/widgets.h"

// How a hero is shown in lists and on pages.
namespace HeroLooks {
const engine::Sprite* RarityFrame(HeroRarityType rarity);           // the frame of a hero's card
const engine::Sprite* EffectIcon(EffectType effect, int targetId);  // targetId: the effect's effectTargetId
std::string Name(int heroId);
std::string Story(int heroId);
void ShowRarity(engine::Text& text, HeroRarityType rarity);  // writes the rarity's name in its colour
void ShowFigure(engine::PuppetView& figure, int heroId);     // shows the hero's idle puppet; hides the figure when the hero has none
}  // namespace HeroLooks
