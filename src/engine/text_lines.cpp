#include "engine/text_lines.h"

#include <fstream>

namespace engine {

std::vector<TextLine> TextLines(const std::filesystem::path& file) {
    std::vector<TextLine> lines;
    std::ifstream in(file);
    int number = 0;
    for (std::string text; std::getline(in, text);) {
        if (++number == 1 && text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
        if (!text.empty() && text.back() == '\r') text.pop_back();
        if (!text.empty()) lines.push_back({number, std::move(text)});
    }
    return lines;
}

}  // namespace engine
