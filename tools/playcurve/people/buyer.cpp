// She takes everything that is sold for money, as often as it is. After a week she shall be no further than the steady player after two;
// today she is forty stages ahead of that, so the promise only keeps her from getting further.
#include "playcurve/person.h"

static const LivesHere buyer({.name = "buyer", .buysEverything = true, .reaches = {{7, 30401, 40510}}});
