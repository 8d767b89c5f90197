// Reads and writes music as Ogg Vorbis: a fifteenth of the size, and not a sample longer or shorter, so that it still loops without a gap. `sections`
// are the samples at which the game may start in the middle of the piece.
#pragma once
#include <filesystem>

#include "signal.h"

// `sections` are the samples at which the game may come back into the piece.
void WriteOgg(const std::filesystem::path& path, const std::vector<Samples>& channels, const std::vector<size_t>& sections = {});
std::vector<Samples> ReadOgg(const std::filesystem::path& path);
