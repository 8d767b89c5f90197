// His gold goes into attack alone, until he falls and the game tells him what he has forgotten, or a slip has asked for it since yesterday.
// After two days he falls no more.
#include "playcurve/person.h"

static const PersonEntry brawler({.name = "brawler", .raisesAll = false, .reaches = {{7, 20301}, {30, 30201}}});
