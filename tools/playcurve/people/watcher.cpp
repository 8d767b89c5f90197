// A player who watches every ad, and so has double speed all the time.
#include "playcurve/person.h"

static const PersonEntry watcher({.name = "watcher", .watchesAds = true, .reaches = {{7, 30801}, {30, 110501}}});
