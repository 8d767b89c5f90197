#pragma once
// Splits a CSV text into cells. Quotes around a cell keep commas, quotes ("") and line breaks inside it.
#include <string>
#include <string_view>
#include <vector>

namespace engine {

struct CsvLine {
    int number;  // the line's number in the file, from 1
    std::vector<std::string> cells;
    bool hasUnclosedQuote = false;  // a quote in this line is never closed, so that the last cell holds the rest of the file
};

// Blank lines and those that begin with # are left out.
std::vector<CsvLine> ReadCsv(std::string_view text);

}  // namespace engine
