// She doesn't read what a card gives: she buys the cheapest, always. That costs her a day or two in a month, not ten.
#include "playcurve/person.h"

static const PersonEntry thrifty({.name = "thrifty", .goesByPrice = true, .reaches = {{7, 30401}, {30, 70501}}});
