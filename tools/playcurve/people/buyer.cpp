// She takes everything that is sold for money, as often as it is. After a week she shall be no further than the steady player after two
// (40204); today she is where he stands on his eighteenth day. Two things make that of her, and without either she is at 40303: double speed
// all day long, and the heroes whom packs and passes bring (108, 106, 109), for their first levels cost little and teach much. Gems, keys,
// shards, flowers and what else lies on the passes count for little. The promise keeps her from getting further.
#include "playcurve/person.h"

static const LivesHere buyer({.name = "buyer", .buysEverything = true, .reaches = {{7, 30401, 40710}}});
