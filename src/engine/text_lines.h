#pragma once
// A text file as people write it: without the mark with which some editors begin it, and whatever ends its lines.
#include <filesystem>
#include <string>
#include <vector>

namespace engine {

struct TextLine {
    int number;  // in the file, from 1
    std::string text;
};

// Empty lines are left out. None when the file cannot be read.
std::vector<TextLine> TextLines(const std::filesystem::path& file);

}  // namespace engine
