#pragma once
// The headers that nearly every file needs, as the precompiled header (CMakeLists.txt).
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <functional>
#include <map>

#include "engine/clip_player.h"
#include "engine/describe.h"
#include "engine/format.h"
#include "engine/game.h"
#include "engine/log.h"
#include "engine/object.h"
#include "engine/puppet/puppet_player.h"
#include "engine/task.h"
#include "engine/templates.h"
#include "engine/tween.h"
#include "engine/widgets.h"
