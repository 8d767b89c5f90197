// A player who spends every gem at once on summons of gear, never on skills or pets.
#include "playcurve/person.h"

static const PersonEntry spender({.name = "spender", .savesGems = false, .reaches = {{7, 30401}, {30, 60601}}});
