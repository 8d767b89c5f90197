// She takes everything that is sold for money, as often as it is. Money saves her a week, not more: with seeds 1, 2, 5 and 7 she is
// 3, 7, -3 and 13 stages behind him. What makes most of that is double speed all day long; next come the heroes
// whom packs bring, for each of their levels teaches as much as anybody's. So a level costs about the same from the eighth on
// (tools/balance/hero.txt), and packs hold few shards and few keys that lead to strength (shop.txt).
#include "playcurve/person.h"

static const LivesHere buyer({.name = "buyer", .buysEverything = true, .reaches = {{7, 30401}}, .limit = {7, "steady", 14}});
