#pragma once
// Headers that nearly every test needs. CMakeLists.txt has them precompiled.
#include <gtest/gtest.h>

#include "support/game_test.h"
#include "uikit/game.h"
