// His gold goes into attack alone. He falls many times a day and comes on slowly, but he comes on; one tap on health frees him.
#include "playcurve/person.h"

static const LivesHere brawler({.name = "brawler", .raisesAll = false, .reaches = {{7, 10501}}});
