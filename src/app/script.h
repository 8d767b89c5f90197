#pragma once
// Plays a text file, one step a line (docs/playing.md). True if all of it held; a failing line is printed with what was there.
#include <filesystem>

class Session;

bool PlayScript(Session& session, const std::filesystem::path& file);
