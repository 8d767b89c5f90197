#pragma once
// The headers that nearly every file needs, precompiled.
#include "engine/describe.h"
#include "engine/game.h"
#include "engine/log.h"
#include "engine/object.h"
#include "engine/task.h"
