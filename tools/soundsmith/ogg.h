// Music in its packed form (Ogg Vorbis): a fifteenth of the size, and not a sample longer or shorter, so that it still runs in a circle.
#pragma once
#include <filesystem>

#include "signal.h"

// `sections` are the samples at which the game may come back into the piece.
void WriteOgg(const std::filesystem::path& path, const std::vector<Samples>& channels, const std::vector<size_t>& sections = {});
std::vector<Samples> ReadOgg(const std::filesystem::path& path);
