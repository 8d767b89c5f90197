#pragma once
#include <functional>

#include "uikit/direction_service.h"

// All pages close, and the player stands somewhere else. They are gone when `there` runs.
void LeaveFor(std::function<void()> there);
void LeaveFor(DirectionType place, int targetId = -1);
