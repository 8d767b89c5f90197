#pragma once
#include <functional>

#include "uikit/direction_service.h"

// Closes all pages, then runs `there`, or takes the player to a place.
void ClosePagesAndGo(std::function<void()> there);
void ClosePagesAndGo(DirectionType place, int targetId = -1);
