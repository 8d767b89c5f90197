// A player who always buys the cheapest level of a stat, whatever it gives.
// After a month this player may be a day or two behind the steady one, but not ten.
#include "playcurve/person.h"

static const PersonEntry thrifty({.name = "thrifty", .buysCheapestStat = true, .reaches = {{7, 30401}, {30, 70501}}});
