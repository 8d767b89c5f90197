#pragma once
// Small helpers that many views share.
#include <string>

namespace engine {
class Object;
class ScrollView;
}  // namespace engine

struct UtilityGame {
    static bool CheckInternetConnection();  // what the device says; sends nothing
    static bool IsAsleep();                 // the sleep mode covers everything, and nobody has touched it for a moment
    // How every text prints a share and a time of rest or work; a plain number is "{0}" (engine/format.h).
    static std::string GetValueInPercent(float value);  // 0.125 is "12.5%"
    static std::string GetValueInSeconds(float value);  // 11.358 is "11.4"
    // Moves the target to the middle of a list: in half a second upwards, in one sideways.
    static void ScrollToCenter(engine::ScrollView& scrollRect, const engine::Object& target, bool horizontal = false);
};
