#pragma once
#include "engine/game.h"

// The widgets, toasts and common views of the home screen, for the templates.
void RegisterUiKit(engine::Game& game);
