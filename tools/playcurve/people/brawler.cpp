// A player whose gold goes into attack alone, until the hero dies and the game advises another stat, or a main quest has asked for one since
// yesterday. After two days the hero dies no more.
#include "playcurve/person.h"

static const PersonEntry brawler({.name = "brawler", .raisesAllStats = false, .reaches = {{7, 20301}, {30, 30201}}});
