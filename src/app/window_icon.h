#pragma once
#include "engine/draw/atlas.h"

struct SDL_Renderer;

// The sign of the window in its frame, in task bars and between other windows. Without a picture it stays the desktop's own.
void SetWindowIcon(SDL_Renderer* renderer, const engine::Sprite* icon);
