// She takes everything that is sold for money, as often as it is: after a week she is no further than the steady player after two.
#include "playcurve/person.h"

static const LivesHere buyer({.name = "buyer", .buysEverything = true, .reaches = {{7, 30401, 30901}}});
