#pragma once
#include <filesystem>

#include "engine/time.h"

// The midnight after somebody last played whose saves lie in that folder. Not set: nobody has.
engine::DateTime DayAfterLastPlayed(const std::filesystem::path& saves);
