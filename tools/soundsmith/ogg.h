// Reads and writes music as Ogg Vorbis: a fifteenth of the size, and not a sample longer or shorter, so that it still loops without a gap. `sections`
// are the samples at which the game may start in the middle of the piece.
#pragma once
#include <filesystem>

#include "signal.h"

// `sections`: the samples at which the sections of the piece begin. When the game resumes music, it starts at one of them.
void WriteOgg(const std::filesystem::path& path, const std::vector<Samples>& channels, const std::vector<size_t>& sections = {});
std::vector<Samples> ReadOgg(const std::filesystem::path& path);
