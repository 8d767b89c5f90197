// She takes everything that is sold for money, as often as it is. After a week she shall be no further than the steady player after two; today
// she is where he stands on his eighteenth day. Double speed all day long is the greatest part of it, then the heroes whom she buys, the
// flame's pass and the flowers; what she takes for granted, gems, keys and shards, counts for little. The promise keeps her from getting further.
#include "playcurve/person.h"

static const LivesHere buyer({.name = "buyer", .buysEverything = true, .reaches = {{7, 30401, 40710}}});
