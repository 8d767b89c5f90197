#include "engine/draw/geometry.h"

#include <fmt/format.h>

namespace engine {

std::optional<Color> Color::Parse(std::string_view text) {
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return {};
    uint32_t value = 0;
    for (const char c : text.substr(1)) {
        const int digit = c >= '0' && c <= '9' ? c - '0' : c >= 'a' && c <= 'f' ? c - 'a' + 10 : c >= 'A' && c <= 'F' ? c - 'A' + 10 : -1;
        if (digit < 0) return {};
        value = value << 4 | uint32_t(digit);
    }
    if (text.size() == 7) return FromHex(value);
    return FromHex(value >> 8).WithAlpha(float(value & 255) / 255);
}

std::string Color::ToText() const {
    const auto byte = [](float v) { return int(std::lround(std::clamp(v, 0.f, 1.f) * 255)); };
    if (byte(a) == 255) return fmt::format("#{:02X}{:02X}{:02X}", byte(r), byte(g), byte(b));
    return fmt::format("#{:02X}{:02X}{:02X}{:02X}", byte(r), byte(g), byte(b), byte(a));
}

}  // namespace engine
