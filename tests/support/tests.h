#pragma once
// What nearly every test needs, compiled once: CMakeLists.txt.
#include <gtest/gtest.h>

#include "support/game_test.h"
#include "uikit/game.h"
