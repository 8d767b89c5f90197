#pragma once
// The lines of a text file that people write: whatever their editor ends a line with, and without the byte order mark of some.
#include <filesystem>
#include <string>
#include <vector>

namespace engine {

struct TextLine {
    int number;  // the line's number in the file, from 1
    std::string text;
};

// Empty lines are left out. None when the file cannot be read.
std::vector<TextLine> TextLines(const std::filesystem::path& file);

}  // namespace engine
