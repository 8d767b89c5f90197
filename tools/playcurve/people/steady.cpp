// The player for whom the game is balanced: plays half an hour in the morning, a quarter at noon and an hour and a half in the evening, and uses all
// that the game has.
#include "playcurve/person.h"

// Adds this player to those whom the tool can simulate.
static const PersonEntry steady({.name = "steady", .isSteady = true});
