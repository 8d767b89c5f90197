#pragma once
#include <filesystem>

#include "engine/time.h"

// The midnight after the saves in that folder were last played. Not set when they never were.
engine::DateTime DayAfterLastPlayed(const std::filesystem::path& saves);
