// Computes the sounds of single strokes and breaths on wood, bells, strings, reeds, paper and other materials.
#pragma once
#include <string>
#include <string_view>

#include "patch.h"
#include "signal.h"

// Vowels in which a voice can sound, from the darkest to the brightest. It may glide from one to another.
constexpr std::string_view kVowels = "uoaei";

const Material* FindMaterial(std::string_view name);
std::string MaterialNames();

// The sound of one stroke, pluck or breath. `hold`: seconds that a blown instrument sounds, or until a damped one is muted.
Samples Play(const Voice& voice, Glide pitch, double hold, Random& random);
// The `hold` for Play() when no score gives one, in seconds: that of the patch or, if it has none, what suits the material.
double NaturalHold(const Voice& voice);
