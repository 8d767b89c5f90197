// He spends every gem at once, on the first thing he sees: always gear, never a skill or a pet.
#include "playcurve/person.h"

static const PersonEntry spender({.name = "spender", .savesGems = false, .reaches = {{7, 30401}, {30, 60601}}});
