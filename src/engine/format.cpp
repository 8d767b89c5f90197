#include "engine/format.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>

#include <fmt/format.h>

#include "engine/number_marks.h"

namespace engine {

static std::string WithCommas(std::string digits) {
    const size_t end = std::min(digits.find('.'), digits.size());
    const size_t begin = digits.starts_with('-') ? 1 : 0;
    for (size_t at = end; at > begin + 3;) digits.insert(at -= 3, ",");
    return digits;
}

// Rounds half away from zero on the decimal digits a person would write, so 0.125 with two places is 0.13.
static std::string FormatFixed(double v, int places) {
    const double power = std::pow(10.0, places);
    const double scaled = v * power;
    if (std::abs(scaled) < 9e15) v = std::round(scaled + std::copysign(1e-9, scaled)) / power;
    std::string s = fmt::format("{:.{}f}", v, places);
    if (s.starts_with('-') && s.find_first_not_of("-0.") == s.npos) s.erase(0, 1);
    return s;
}

// Writes a number by a pattern such as "0.##", "00" or "#,##0.0".
static std::string Custom(double v, std::string_view pattern) {
    const size_t point = std::min(pattern.find('.'), pattern.size());
    const std::string_view whole = pattern.substr(0, point);
    const std::string_view part = point < pattern.size() ? pattern.substr(point + 1) : std::string_view();
    const auto least = static_cast<size_t>(std::count(part.begin(), part.end(), '0'));
    const auto most = least + static_cast<size_t>(std::count(part.begin(), part.end(), '#'));
    std::string s = FormatFixed(v, static_cast<int>(most));
    if (most > 0) {
        while (s.size() - s.find('.') - 1 > least && s.back() == '0') s.pop_back();
        if (s.back() == '.') s.pop_back();
    }
    const auto zeros = static_cast<size_t>(std::count(whole.begin(), whole.end(), '0'));
    const size_t sign = s.starts_with('-') ? 1 : 0;
    while (std::min(s.find('.'), s.size()) - sign < zeros) s.insert(sign, "0");
    if (zeros == 0 && s.substr(sign).starts_with("0")) s.erase(sign, 1);
    return whole.find(',') != whole.npos ? WithCommas(s) : s;
}

static std::string Number(double v, bool isInt, int64_t n, std::string_view spec) {
    if (spec.empty()) {
        if (isInt) return fmt::format("{}", n);
        // Two decimals as a rule, fewer for large numbers. Numbers below 0.1 keep their first two digits.
        size_t decimals = std::abs(v) < 1e5 ? 2 : std::abs(v) < 1e6 ? 1 : 0;
        for (double small = std::abs(v); small > 0 && small < 0.1 && decimals < 7; small *= 10) ++decimals;
        return Custom(v, std::string_view("0.#######").substr(0, 2 + decimals));
    }
    int places = -1;
    const char kind = spec[0];
    if (std::isalpha(static_cast<unsigned char>(kind))) std::from_chars(spec.data() + 1, spec.data() + spec.size(), places);
    switch (kind) {
        case 'N':
        case 'n': return WithCommas(FormatFixed(v, places < 0 ? 2 : places));
        case 'F':
        case 'f': return FormatFixed(v, places < 0 ? 2 : places);
        case 'P':
        case 'p': return WithCommas(FormatFixed(v * 100, places < 0 ? 2 : places)) + " %";
        case 'D':
        case 'd': return fmt::format("{}{:0{}}", n < 0 ? "-" : "", std::abs(n), std::max(places, 0));
        default: return Custom(v, spec);
    }
}

// isDate: `ticks` is a date and time of day; otherwise a length of time.
static std::string FormatTime(bool isDate, int64_t ticks, std::string_view spec) {
    using namespace std::chrono;
    const Duration length{std::abs(ticks)};
    year_month_day date{};
    if (isDate) {
        const int64_t days = ticks / (86'400 * Duration::kTicksPerSecond) - DateTime::kUnixEpoch / (86'400 * Duration::kTicksPerSecond);
        date = year_month_day(sys_days(std::chrono::days(days)));
        if (spec.empty()) spec = "yyyy-MM-dd HH:mm:ss";
    } else if (spec.empty()) spec = length.Days() ? "d.hh:mm:ss" : "hh:mm:ss";
    std::string out;
    for (size_t i = 0; i < spec.size();) {
        const char c = spec[i];
        if (c == '\\' && i + 1 < spec.size()) {
            out += spec[i + 1];
            i += 2;
            continue;
        }
        size_t n = 1;
        while (i + n < spec.size() && spec[i + n] == c) ++n;
        int64_t v = -1;
        switch (c) {
            case 'y':
                v = int(date.year());
                if (n == 2) v %= 100;
                break;
            case 'M': v = unsigned(date.month()); break;
            case 'd': v = isDate ? unsigned(date.day()) : length.Days(); break;
            case 'H':
            case 'h':
                v = length.Hours();
                if (isDate && c == 'h') v = (v + 11) % 12 + 1;
                break;
            case 'm': v = length.Minutes(); break;
            case 's': v = length.Seconds(); break;
            case 'f':
                out += fmt::format("{:07}", length.ticks % Duration::kTicksPerSecond).substr(0, n);
                i += n;
                continue;
            default: break;
        }
        if (v < 0) out.append(n, c);
        else fmt::format_to(std::back_inserter(out), "{:0{}}", v, n);
        i += n;
    }
    return out;
}

std::string Format(std::string_view format, std::span<const FormatArg> args) {
    std::string out;
    for (size_t i = 0; i < format.size();) {
        const char c = format[i];
        if ((c == '{' || c == '}') && i + 1 < format.size() && format[i + 1] == c) {
            out += c;
            i += 2;
            continue;
        }
        size_t close = c == '{' ? format.find('}', i) : format.npos;
        if (close == format.npos) {
            out += c;
            ++i;
            continue;
        }
        const std::string_view place = format.substr(i + 1, close - i - 1);
        size_t index = 0;
        const auto [end, error] = std::from_chars(place.data(), place.data() + place.size(), index);
        const auto rest = static_cast<size_t>(end - place.data());
        if (error != std::errc() || index >= args.size() || (rest < place.size() && place[rest] != ':')) {
            out += c;
            ++i;
            continue;
        }
        const std::string_view spec = rest < place.size() ? place.substr(rest + 1) : std::string_view();
        const FormatArg& a = args[index];
        switch (a.kind) {
            case FormatArg::Kind::Int: out += NumberMarks::Apply(Number(static_cast<double>(a.number), true, a.number, spec)); break;
            case FormatArg::Kind::Double: {
                const int64_t whole = std::abs(a.real) < 9.2e18 ? static_cast<int64_t>(a.real) : 0;
                out += NumberMarks::Apply(Number(a.real, false, whole, spec));
                break;
            }
            case FormatArg::Kind::Text: out += a.text; break;
            case FormatArg::Kind::Time: out += FormatTime(true, a.number, spec); break;
            case FormatArg::Kind::Duration: out += FormatTime(false, a.number, spec); break;
        }
        i = close + 1;
    }
    return out;
}

}  // namespace engine
