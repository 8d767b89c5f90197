// A player who buys everything that is sold for money, as often as it is. That saves a week, not more: after 7 days she is 3, 7, -3 and 13 stages
// behind where the steady player is after 14 (seeds 1, 2, 5 and 7). Most of it comes from double speed all day long, then from the heroes in packs,
// for each of their levels brings as many talent points as anybody's. That is why a level costs about the same from the eighth on
// (tools/balance/hero.txt), and why packs hold few shards and few keys that lead to strength (shop.txt).
#include "playcurve/person.h"

static const PersonEntry buyer({.name = "buyer", .buysEverything = true, .reaches = {{7, 30401}}, .limit = {7, "steady", 14}});
