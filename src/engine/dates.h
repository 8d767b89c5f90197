#pragma once
// Dates as people write them, and the player's local time.
#include <optional>
#include <string_view>

#include "engine/time.h"

namespace engine {

// "2026-01-05", "2026-01-05 18:00" or "2026-01-05T18:00:30Z", in UTC.
std::optional<DateTime> ParseDateTime(std::string_view text);
// The same moment in the player's time zone.
DateTime LocalTime(DateTime utc);

}  // namespace engine
