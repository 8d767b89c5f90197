// She reads nothing and follows the red dots: what lies in a socket stays there.
#include "playcurve/person.h"

static const PersonEntry dots({.name = "dots", .seesMoreThanDots = false, .reaches = {{7, 30401}, {30, 60301}}});
