// A player who never enters a dungeon.
#include "playcurve/person.h"

static const PersonEntry homebody({.name = "homebody", .entersDungeons = false, .reaches = {{7, 21001}, {30, 40201}}});
