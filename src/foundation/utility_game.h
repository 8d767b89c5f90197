#pragma once
#include <string>

namespace engine {
class Object;
class ScrollView;
}  // namespace engine

// Small helpers that many views share.
struct UtilityGame {
    static bool CheckInternetConnection();  // whether the device has a network; sends nothing
    static bool IsSleepModeShown();         // whether the sleep mode covers the game and the screen has not been touched for 2 seconds
    // How texts show a share and a length of time, such as a cooldown; a plain number is "{0}" (engine/format.h).
    static std::string GetValueInPercent(float value);  // 0.125 is "12.5%"
    static std::string FormatSeconds(float value);      // 11.358 is "11.4"
    // Scrolls a list until the target is in its middle: in half a second, or in one second if it is horizontal.
    static void ScrollToCenter(engine::ScrollView& scrollRect, const engine::Object& target, bool horizontal = false);
};
