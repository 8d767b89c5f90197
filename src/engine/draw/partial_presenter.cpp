#include "engine/draw/partial_presenter.h"

#include <SDL.h>
#include <dlfcn.h>

namespace engine {

std::string_view GraphicsCard() {
    constexpr unsigned kRenderer = 0x1F01;
    const auto text = reinterpret_cast<const char* (*)(unsigned)>(SDL_GL_GetProcAddress("glGetString"));
    const char* const name = text ? text(kRenderer) : nullptr;
    return name ? name : "";
}

// Keeps errors of X from ending the game: a window may shrink at any moment, and then a part that is shown
// may lie outside. The next picture fits again.
static void IgnoreXErrors() {
    void* const x = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
    if (!x) return;
    using Handler = int (*)(void* display, void* error);
    if (const auto set = reinterpret_cast<Handler (*)(Handler)>(dlsym(x, "XSetErrorHandler"))) set([](void*, void*) { return 0; });
    dlclose(x);
}

PartialPresenter::PartialPresenter(SDL_Renderer* renderer) : _renderer(renderer) {
    SDL_RendererInfo info{};
    const char* const driver = SDL_GetCurrentVideoDriver();
    if (SDL_GetRendererInfo(renderer, &info) != 0 || std::string_view(info.name) != "opengl" || !driver ||
        std::string_view(driver) != "x11")
        return;
    void* const library = dlopen("libGL.so.1", RTLD_LAZY | RTLD_NOLOAD);  // the library that SDL has loaded already
    if (!library) return;
    const auto find = [&](auto& function, const char* name) {
        function = reinterpret_cast<std::remove_reference_t<decltype(function)>>(dlsym(library, name));
        return function != nullptr;
    };
    const char* (*extensions)(void*, int) = nullptr;
    void (*(*address)(const unsigned char*))() = nullptr;
    const bool isThere = find(_getDisplay, "glXGetCurrentDisplay") && find(_getDrawable, "glXGetCurrentDrawable") &&
                         find(extensions, "glXQueryExtensionsString") && find(address, "glXGetProcAddressARB") && _getDisplay();
    const char* const can = isThere && GraphicsCard().find("llvmpipe") != std::string_view::npos ? extensions(_getDisplay(), 0) : nullptr;
    if (can && std::string_view(can).find("GLX_MESA_copy_sub_buffer") != std::string_view::npos)
        _copySubBuffer =
            reinterpret_cast<decltype(_copySubBuffer)>(address(reinterpret_cast<const unsigned char*>("glXCopySubBufferMESA")));
    dlclose(library);
    if (_copySubBuffer) IgnoreXErrors();
}

void PartialPresenter::Show(const SDL_Rect& part) {
    SDL_RenderFlush(_renderer);
    int width = 0, height = 0;
    SDL_GetRendererOutputSize(_renderer, &width, &height);
    _copySubBuffer(_getDisplay(), _getDrawable(), part.x, height - part.y - part.h, part.w, part.h);
}

}  // namespace engine
