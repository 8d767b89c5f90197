// A player who only follows the red dots: equips empty sockets, and never replaces what lies in one.
#include "playcurve/person.h"

static const PersonEntry followsOnlyRedDots({.name = "dots", .seesMoreThanDots = false, .reaches = {{7, 30401}, {30, 60301}}});
