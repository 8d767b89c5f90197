#pragma once
// Finds the upgrade that would help most when the hero loses his fights. The card after a defeat leads the player to it, and so does a tap on a
// quest that is done by fighting.
#include "economy/stat_type.h"

namespace HeroAdvice {
// Health or recovery if the player has hardly bought any: with attack alone a hero dies before he can strike. `none` if he has enough of
// both, or only ran out of time.
StatType GetNeglectedStat();
// The upgrade card that raises the stat of GetNeglectedStat(). If that is `none`, the card that brings most power for its price, if possible
// one that the player can pay. After a fight that ran out of time only cards that add to the damage on a boss count.
EnhanceStatType GetMostHelpfulUpgrade();
}  // namespace HeroAdvice
