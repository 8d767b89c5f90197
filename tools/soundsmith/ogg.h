// Reads and writes music as Ogg Vorbis files. They take a fifteenth of the room of the plain samples, and keep their exact number, so that the
// music still loops without a gap.
#pragma once
#include <filesystem>

#include "signal.h"

// `sections`: the samples at which the sections of the piece begin. When the game resumes music, it starts at one of them.
void WriteOgg(const std::filesystem::path& path, const std::vector<Samples>& channels, const std::vector<size_t>& sections = {});
std::vector<Samples> ReadOgg(const std::filesystem::path& path);  // returns the samples of each channel
