// She never enters a dungeon.
#include "playcurve/person.h"

static const LivesHere homebody({.name = "homebody", .entersDungeons = false, .reaches = {{7, 20501}, {30, 30501}}});
