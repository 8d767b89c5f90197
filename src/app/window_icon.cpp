#include "app/window_icon.h"

#include <SDL.h>

#include <vector>

#include "engine/draw/sheets.h"
#include "engine/log.h"

void SetWindowIcon(SDL_Renderer* renderer, const engine::Sprite* icon) {
    SDL_Window* window = SDL_RenderGetWindow(renderer);
    if (!window || !icon) return;
    try {
        std::vector<uint8_t> rgba = engine::ReadPixels(*icon);
        engine::MakeAlphaStraight(rgba.data(), rgba.size() / 4);  // desktops multiply with the alpha themselves
        SDL_Surface* surface =
            SDL_CreateRGBSurfaceWithFormatFrom(rgba.data(), icon->width, icon->height, 32, icon->width * 4, SDL_PIXELFORMAT_RGBA32);
        if (surface) SDL_SetWindowIcon(window, surface);
        SDL_FreeSurface(surface);
    } catch (const std::exception& e) { engine::LogError("{}", e.what()); }
}
