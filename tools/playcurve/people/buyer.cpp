// A player who buys everything that is sold for money, as often as it is for sale. Her purchases save a week, not more: after 7 days she is 3, 7, -3
// and 13 stages behind where the steady player is after 14 (seeds 1, 2, 5 and 7). Most of this lead comes from double speed all day long, the rest
// from the heroes in packs, since each level of a hero brings talent points. That is why a hero's levels cost about the same from the eighth on
// (tools/balance/hero.txt), and why packs hold few shards and few keys that lead to strength (shop.txt).
#include "playcurve/person.h"

static const PersonEntry buyer(
    {.name = "buyer", .buysEverything = true, .reaches = {{7, 30401}}, .progressComparedWith = {7, "steady", 14}});
