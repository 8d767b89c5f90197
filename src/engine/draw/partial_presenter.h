// Shows only the changed part of a window; the rest keeps the picture that it has. Without a graphics card, copying the whole window
// takes longer than painting the little that moves.
#pragma once
#include <string_view>

struct SDL_Rect;
struct SDL_Renderer;

namespace engine {

std::string_view GraphicsCard();  // as OpenGL calls it: "llvmpipe" and the like where the processor does its work

class PartialPresenter {
public:
    explicit PartialPresenter(SDL_Renderer* renderer);
    // Only with Mesa's software renderer on X11; with a graphics card nothing would be won.
    bool CanShow() const { return _copySubBuffer != nullptr; }
    // Shows this part of the painted frame in the window. Called instead of SDL_RenderPresent while the window keeps its size.
    void Show(const SDL_Rect& part);

private:
    SDL_Renderer* _renderer;
    // OpenGL's functions that return the present connection to the X server and the present window, and that show a part of the picture.
    void* (*_getDisplay)() = nullptr;
    unsigned long (*_getDrawable)() = nullptr;
    void (*_copySubBuffer)(void* display, unsigned long drawable, int x, int y, int width, int height) = nullptr;
};

}  // namespace engine
