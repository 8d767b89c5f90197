// She doesn't read what a card gives: she takes the cheapest, always. It must never be the wrong one.
#include "playcurve/person.h"

static const LivesHere thrifty({.name = "thrifty", .goesByPrice = true, .reaches = {{7, 30401}, {30, 70901}}});
