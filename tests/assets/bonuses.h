#pragma once
// A row promises only what counts. Puts each bonus of a table alone into the source of its feature, and names it if nothing that
// StatCalculator works out has moved: the player would read of it and never get it.
//
//   ExpectEveryBonusCounts(EffectSource::PET, "pet 7", config.GetPetOwnedEffect(7, 1));
#include <string>

#include "economy/effect_service.h"

void ExpectEveryBonusCounts(EffectSource source, const std::string& row, const EffectList& bonuses);
