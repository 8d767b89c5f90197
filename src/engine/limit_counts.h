#pragma once
#include "engine/describe.h"

namespace engine {

// Lowers numbers that no honest game reaches, in a record that somebody may have edited, so far that adding some of them cannot overflow.
void LimitCounts(const Type& type, void* value);

}  // namespace engine
