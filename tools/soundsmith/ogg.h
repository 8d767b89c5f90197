// Music in its packed form (Ogg Vorbis): a fifteenth of the size, and not a sample longer or shorter, so that it still runs in a circle.
#pragma once
#include <filesystem>

#include "signal.h"

void WriteOgg(const std::filesystem::path& path, const std::vector<Samples>& channels);
std::vector<Samples> ReadOgg(const std::filesystem::path& path);
