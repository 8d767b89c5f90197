// A player who always buys the cheapest level of a stat, whatever it gives. That costs a day or two in a month, not ten.
#include "playcurve/person.h"

static const PersonEntry thrifty({.name = "thrifty", .goesByPrice = true, .reaches = {{7, 30401}, {30, 70501}}});
