// A player who plays once a day, for two hours in the evening.
#include "playcurve/person.h"

static const PersonEntry evenings({.name = "evenings",
    .visits =
        [](int) {
            return std::vector<Visit>{{20, 2}};
        },
    .reaches = {{7, 30201}, {30, 60201}}});
