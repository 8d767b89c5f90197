#include "engine/dates.h"

#include <charconv>
#include <chrono>
#include <ctime>

namespace engine {

std::optional<DateTime> ParseDateTime(std::string_view text) {
    using namespace std::chrono;
    int parts[6] = {0, 1, 1, 0, 0, 0};  // year to second
    constexpr std::string_view kBefore[] = {"", "-", "-", "T ", ":", ":"};
    if (text.ends_with('Z')) text.remove_suffix(1);
    int count = 0;
    for (; count < 6 && !text.empty(); ++count) {
        if (count > 0 && kBefore[count].find(text[0]) == std::string_view::npos) return std::nullopt;
        if (count > 0) text.remove_prefix(1);
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), parts[count]);
        if (error != std::errc() || parts[count] < 0) return std::nullopt;
        text.remove_prefix(static_cast<size_t>(end - text.data()));
    }
    const year_month_day date{year(parts[0]), month(static_cast<unsigned>(parts[1])), day(static_cast<unsigned>(parts[2]))};
    if (count < 3 || count == 4 || !text.empty() || !date.ok() || parts[3] > 23 || parts[4] > 59 || parts[5] > 59) return std::nullopt;
    return DateTime::FromUnixSeconds(
        int64_t{sys_days(date).time_since_epoch().count()} * 86'400 + parts[3] * 3'600 + parts[4] * 60 + parts[5]);
}

DateTime LocalTime(DateTime utc) {
    const std::time_t seconds = utc.UnixSeconds();
    std::tm local{};
    return localtime_r(&seconds, &local) ? utc + Duration::FromSeconds(static_cast<double>(local.tm_gmtoff)) : utc;
}

}  // namespace engine
