#pragma once
// What a hero who doesn't get on should have more of. The card after a defeat says it, and so does the slip while it asks for foes.
#include "economy/stat_type.h"

namespace HeroAdvice {
// What he has bought next to nothing of: whoever puts his gold into attack alone falls before he can strike, and nobody recovers by
// himself. None: he knows what he does, or has stood until his time was up.
StatType GetForgotten();
// The card that makes up for that. He who has forgotten nothing is shown the one that brings most power for its price, among those that he
// can pay if there are any. Health is no help against the clock.
EnhanceStatType GetCardThatHelps();
}  // namespace HeroAdvice
