#pragma once
#include "engine/describe.h"

ENUM(PetType, none, dragon, wyrm, owl, crow, drake, wolf, bat, eagle, fox)
