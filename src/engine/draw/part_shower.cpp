#include "engine/draw/part_shower.h"

#include <SDL.h>
#include <dlfcn.h>

#include <string_view>

namespace engine {

// A window may shrink at any moment, and X ends whoever shows what lies outside. The next picture fits again.
static void OutliveErrors() {
    void* const x = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
    if (!x) return;
    using Handler = int (*)(void* display, void* error);
    if (const auto set = reinterpret_cast<Handler (*)(Handler)>(dlsym(x, "XSetErrorHandler"))) set([](void*, void*) { return 0; });
    dlclose(x);
}

PartShower::PartShower(SDL_Renderer* renderer) : _renderer(renderer) {
    SDL_RendererInfo info{};
    const char* const driver = SDL_GetCurrentVideoDriver();
    if (SDL_GetRendererInfo(renderer, &info) != 0 || std::string_view(info.name) != "opengl" || !driver ||
        std::string_view(driver) != "x11")
        return;
    void* const library = dlopen("libGL.so.1", RTLD_LAZY | RTLD_NOLOAD);  // as SDL has loaded it
    if (!library) return;
    const auto find = [&](auto& function, const char* name) {
        function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(dlsym(library, name));
        return function != nullptr;
    };
    const unsigned char* (*text)(unsigned) = nullptr;
    const char* (*extensions)(void*, int) = nullptr;
    void (*(*address)(const unsigned char*))() = nullptr;
    constexpr unsigned kRenderer = 0x1F01;
    const bool isThere = find(_display, "glXGetCurrentDisplay") && find(_drawable, "glXGetCurrentDrawable") && find(text, "glGetString") &&
                         find(extensions, "glXQueryExtensionsString") && find(address, "glXGetProcAddressARB") && _display();
    const auto says = [](const void* words, std::string_view word) {
        return words && std::string_view(static_cast<const char*>(words)).find(word) != std::string_view::npos;
    };
    if (isThere && says(text(kRenderer), "llvmpipe") && says(extensions(_display(), 0), "GLX_MESA_copy_sub_buffer"))
        _copy = reinterpret_cast<decltype(_copy)>(address(reinterpret_cast<const unsigned char*>("glXCopySubBufferMESA")));
    dlclose(library);
    if (_copy) OutliveErrors();
}

void PartShower::Show(const SDL_Rect& part) {
    SDL_RenderFlush(_renderer);
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(_renderer, &width, &height);
    _copy(_display(), _drawable(), part.x, height - part.y - part.h, part.w, part.h);
}

}  // namespace engine
