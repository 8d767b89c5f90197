#pragma once
// Moments as people write them and as their clocks show them.
#include <optional>
#include <string_view>

#include "engine/time.h"

namespace engine {

// "2026-01-05", "2026-01-05 18:00" or "2026-01-05T18:00:30Z", in UTC.
std::optional<DateTime> ParseDateTime(std::string_view text);
// The same moment on the clock at the player's wall.
DateTime LocalTime(DateTime utc);

}  // namespace engine
