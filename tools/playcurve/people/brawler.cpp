// A player whose gold goes into attack alone. He raises another stat only when the game advises it after the hero's death, or when a main quest has
// asked for it since yesterday.
#include "playcurve/person.h"

static const PersonEntry brawler({.name = "brawler", .raisesAllStats = false, .reaches = {{7, 20301}, {30, 30201}}});
