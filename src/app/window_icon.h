#pragma once
#include "engine/draw/atlas.h"

struct SDL_Renderer;

// Sets the icon that the window has in its frame, in task bars and in lists of windows. Null leaves the desktop's own icon.
void SetWindowIcon(SDL_Renderer* renderer, const engine::Sprite* icon);
