#pragma once
// What would help a hero who loses his fights. The card after a defeat shows it, and so does the quest's slip while it asks for foes.
#include "economy/stat_type.h"

namespace HeroAdvice {
// Health or recovery if the player has hardly bought any: with attack alone a hero falls before he can strike. `none` if he has enough of
// both, or only ran out of time.
StatType GetForgotten();
// The card that raises the forgotten stat. If none was forgotten, it is the card that brings most power for its price, if possible one
// that the player can pay. After a fight that ran out of time only cards count that hurt the boss.
EnhanceStatType GetCardThatHelps();
}  // namespace HeroAdvice
