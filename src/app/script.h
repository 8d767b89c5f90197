#pragma once
// Plays a script, a text file with one step a line (docs/playing.md). Returns whether all steps succeeded, and prints the one that failed.
#include <filesystem>

class Session;

bool PlayScript(Session& session, const std::filesystem::path& file);
