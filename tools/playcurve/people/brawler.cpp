// His gold goes into attack alone. He falls more often than others, but he is not shut out.
#include "playcurve/person.h"

static const LivesHere brawler({.name = "brawler", .raisesAll = false, .reaches = {{7, 20101}, {30, 30101}}});
