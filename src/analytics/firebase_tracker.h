#pragma once
// How far new players get before they play.
#include <string_view>

struct FirebaseTracker {
    static void LogLoadingScreen(std::string_view eventName);
};
