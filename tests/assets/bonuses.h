#pragma once
// Checks that each bonus in a row of a table has an effect: gives the player this bonus alone, as one from `source`, and fails if no number
// that StatCalculator works out has changed.
//
//   ExpectEveryBonusCounts(EffectSource::PET, "pet 7", config.GetPetOwnedEffect(7, 1));
#include <string>

#include "economy/effect_service.h"

void ExpectEveryBonusCounts(EffectSource source, const std::string& row, const EffectList& bonuses);
