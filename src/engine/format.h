#pragma once
// Texts with places to fill, as string tables and keys write them: "{0}", "{0:0.##}", "{0:N0}", "{0:P}", "{0:00}", "{0:hh\:mm\:ss}",
// "{0:yyyyMMdd_HHmmss}". Numbers get the points and commas of the player's language (number_marks.h).
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>

#include "engine/time.h"
#include "engine/value.h"

namespace engine {

struct FormatArg {
    enum class Kind { Int, Double, Text, Time, Duration } kind;
    int64_t number = 0;
    double real = 0;
    std::string text;
    FormatArg(int v) : kind(Kind::Int), number(v) {}
    FormatArg(int64_t v) : kind(Kind::Int), number(v) {}
    FormatArg(float v) : kind(Kind::Double), real(v) {}
    FormatArg(double v) : kind(Kind::Double), real(v) {}
    FormatArg(std::string_view v) : kind(Kind::Text), text(v) {}
    FormatArg(const std::string& v) : kind(Kind::Text), text(v) {}
    FormatArg(const char* v) : kind(Kind::Text), text(v) {}
    FormatArg(DateTime v) : kind(Kind::Time), number(v.ticks) {}
    FormatArg(Duration v) : kind(Kind::Duration), number(v.ticks) {}
};

// Fills the placeholders of `format` with `args`. A placeholder without an argument stays as it is written.
std::string Format(std::string_view format, std::span<const FormatArg> args);
inline std::string Format(std::string_view format, std::initializer_list<FormatArg> args) {
    return Format(format, std::span(args.begin(), args.size()));
}

}  // namespace engine
