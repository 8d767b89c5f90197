// She takes everything that is sold for money, as often as it is. Money shall save her a week, not more. Today it saves a day or two more:
// with seeds 1, 11, 21 and 31 she is 3, 9, 22 and 21 stages ahead. What makes most of that is double speed all day long; next come the heroes
// whom packs bring, for each of their levels teaches as much as anybody's. So a level costs about the same from the eighth on
// (tools/balance/hero.txt), and packs hold few shards and few keys that lead to strength (shop.txt).
#include "playcurve/person.h"

static const LivesHere buyer({.name = "buyer", .buysEverything = true, .reaches = {{7, 30401}}, .limit = {7, "steady", 14}});
