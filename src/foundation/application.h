#pragma once
// The program's version. The settings, the loading screen and the check for updates use it.
struct Application {
    static constexpr const char* Version = "1.1.01";
};
