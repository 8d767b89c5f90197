#pragma once
// What nearly every test needs, compiled once: tools/precompile.
#define GTEST_HAS_PTHREAD 1  // as on the command line of each test
#include <gtest/gtest.h>

#include "support/game_test.h"
