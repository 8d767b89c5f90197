#include "engine/draw/display.h"

#include <SDL.h>
#include <dlfcn.h>
#include <fmt/format.h>
#include <stdexcept>

namespace engine {

// Loads OpenGL. The GLX of some remote desktops, such as X2Go, answers with an error of the X library, which would end the game.
static bool LoadOpenGl() {
    static bool hasFailed;
    hasFailed = false;
    using Handler = int (*)(void* display, void* error);
    void* const x = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);  // only if SDL has loaded the library already
    const auto set = x ? reinterpret_cast<Handler (*)(Handler)>(dlsym(x, "XSetErrorHandler")) : nullptr;
    const Handler before = set ? set([](void*, void*) { return hasFailed = true, 0; }) : nullptr;
    const bool isLoaded = SDL_GL_LoadLibrary(nullptr) == 0;
    if (set) set(before);
    if (x) dlclose(x);
    return isLoaded && !hasFailed;
}

void ConnectToDisplay(bool offscreen) {
    // X11 comes before Wayland, which says neither what the desktop's panels cover nor that the window is minimised.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11,wayland,android,uikit");
    if (offscreen) SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, "offscreen", SDL_HINT_OVERRIDE);
    const auto connect = [] { return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0; };
    bool isConnected = connect();
    if (!isConnected) {  // with RandR, SDL refuses a computer that has no monitor and is used from afar
        SDL_SetHint(SDL_HINT_VIDEO_X11_XRANDR, "0");
        isConnected = connect();
    }
    if (isConnected && !offscreen && !LoadOpenGl()) {
        // Many remote desktops have no GLX. There EGL brings OpenGL, but SDL has to know it before it connects.
        SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        // A display that no other program uses starts anew when SDL leaves it, and is away for a moment.
        for (int tries = 20; !(isConnected = connect()) && tries > 0; --tries) SDL_Delay(50);
    }
    if (!isConnected) throw std::runtime_error(fmt::format("There is no display to play on ({}).", SDL_GetError()));
}

}  // namespace engine
