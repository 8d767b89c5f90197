// A player who plays on Saturday and Sunday only, four hours a day.
#include "playcurve/person.h"

static const PersonEntry weekends({.name = "weekends",
    .visits =
        [](int day) {
            return (day - 1) % 7 < 2 ? std::vector<Visit>{{10, 2}, {16, 2}} : std::vector<Visit>();
        },
    .reaches = {{9, 30101}, {30, 30801}}});
