#pragma once
#include "engine/game.h"

// Makes the widgets, toasts and common views known to the templates, and sets up the ads.
void RegisterUiKit(engine::Game& game);
