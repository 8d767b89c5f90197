#pragma once
#include "engine/describe.h"

namespace engine {

// Counts that no game reaches are from a cheat or another program: they become as high as a sum of some of them can bear.
void LimitCounts(const Type& type, void* value);

}  // namespace engine
