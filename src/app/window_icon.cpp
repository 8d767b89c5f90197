#include "app/window_icon.h"

#include <SDL.h>

#include <algorithm>
#include <vector>

#include "engine/log.h"

// Divides the colours by alpha again: desktops multiply them themselves.
static void MakeAlphaStraight(std::vector<uint8_t>& rgba) {
    for (size_t i = 0; i < rgba.size(); i += 4)
        for (size_t c = i; c < i + 3 && rgba[i + 3] > 0; ++c) rgba[c] = uint8_t(std::min(255, rgba[c] * 255 / rgba[i + 3]));
}

void SetWindowIcon(SDL_Renderer* renderer, const engine::Sprite* icon) {
    SDL_Window* window = SDL_RenderGetWindow(renderer);
    if (!window || !icon) return;
    try {
        std::vector<uint8_t> rgba = engine::ReadPixels(*icon);
        MakeAlphaStraight(rgba);
        SDL_Surface* surface =
            SDL_CreateRGBSurfaceWithFormatFrom(rgba.data(), icon->width, icon->height, 32, icon->width * 4, SDL_PIXELFORMAT_RGBA32);
        if (surface) SDL_SetWindowIcon(window, surface);
        SDL_FreeSurface(surface);
    } catch (const std::exception& e) { engine::LogError("{}", e.what()); }
}
