// The things that sound in the theatre: wood, bells, strings, reeds, paper.
#pragma once
#include <string>
#include <string_view>

#include "patch.h"
#include "signal.h"

// Vowels in which a voice can sound, from the darkest to the brightest. It may glide from one to another.
constexpr std::string_view kVowels = "uoaei";

const Material* FindMaterial(std::string_view name);
std::string MaterialNames();

// One stroke, pluck or breath. `hold` is how long a blown thing sounds, or until a damped one is hushed.
Samples Play(const Voice& voice, Glide pitch, double hold, Random& random);
// How long a stroke is held when neither patch nor score says so.
double NaturalHold(const Voice& voice);
