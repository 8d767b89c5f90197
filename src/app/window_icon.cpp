#include "app/window_icon.h"

#include <SDL.h>
#include <png.h>

#include <vector>

#include "engine/draw/glyphs.h"

void SetWindowIcon(SDL_Renderer* renderer, const engine::Sprite* icon) {
    SDL_Window* window = SDL_RenderGetWindow(renderer);
    if (!window || !icon) return;
    png_image page{};
    page.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&page, icon->page->file.c_str())) return;
    page.format = PNG_FORMAT_RGBA;
    std::vector<uint8_t> rgba(PNG_IMAGE_SIZE(page));
    if (!png_image_finish_read(&page, nullptr, rgba.data(), 0, nullptr)) return;
    engine::MakeStraight(rgba.data(), rgba.size() / 4);  // desktops multiply with the alpha themselves
    const int x = static_cast<int>(icon->pixels.x), y = static_cast<int>(icon->pixels.y), stride = static_cast<int>(page.width) * 4;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(rgba.data() + y * stride + x * 4, static_cast<int>(icon->pixels.w), static_cast<int>(icon->pixels.h), 32, stride, SDL_PIXELFORMAT_RGBA32);
    if (surface) SDL_SetWindowIcon(window, surface);
    SDL_FreeSurface(surface);
}
