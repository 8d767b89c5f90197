// Lampfolk. Reads the command line, opens a window or none, and plays.
#include <cstdio>
#include <cstdlib>
#include <stdexcept>

#include "app/session.h"

static bool HasDisplay() {
    const auto set = [](const char* name) {
        const char* v = std::getenv(name);
        return v && *v;
    };
    return set("DISPLAY") || set("WAYLAND_DISPLAY") || set("SDL_VIDEODRIVER");
}

int main(int count, char** arguments) {
    const AppOptions options = ReadOptions({arguments + 1, arguments + count});
    if (!options.error.empty()) {
        std::fprintf(stderr, "%s\n", options.error.c_str());
        return 2;
    }
    if (options.help) {
        std::printf("%s", HelpText().c_str());
        return 0;
    }
    if (!options.offscreen && !HasDisplay()) {
        std::fprintf(stderr,
            "This machine has no display to open a window on.\n"
            "Play without one: ./run --offscreen --seconds 30 --picture stage.png\n");
        return 3;
    }
    try {
        return Session(options).Run();
    } catch (const std::exception& e) {
        std::fprintf(stderr, "Lampfolk cannot start: %s\n", e.what());
        return 1;
    }
}
