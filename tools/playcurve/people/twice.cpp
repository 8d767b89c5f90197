// A player who opens the game twice a day, for ten minutes: before work and before bed.
#include "playcurve/person.h"

static const PersonEntry twiceADay({.name = "twice",
    .visits =
        [](int) {
            return std::vector<Visit>{{7.5, 1 / 6.0}, {22, 1 / 6.0}};
        },
    .reaches = {{7, 20801}, {30, 50201}},
    .mainQuestsADay = 2.8});
