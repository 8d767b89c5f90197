#pragma once
// Small helpers that many views share.
#include <string>

namespace engine {
class Object;
class ScrollView;
}  // namespace engine

struct UtilityGame {
    static bool CheckInternetConnection();              // what the device says; sends nothing
    static bool IsAsleep();                             // the sleep mode covers everything, and nobody has touched it for a moment
    static std::string GetValueInPercent(float value);  // 0.125 is "12.5%"
    // Moves the target to the middle of a list: in half a second upwards, in one sideways.
    static void ScrollToCenter(engine::ScrollView& scrollRect, const engine::Object& target, bool horizontal = false);
};
