#pragma once
// How the player's language writes numbers: 1,234.5 or 1.234,5. engine::Format and BigNumber follow it. Files, logs and other programs
// need plain numbers: write those with fmt, or while a PlainNumbers lives.
#include <string>

namespace engine {

struct NumberMarks {
    char point = '.', group = ',';
    static std::string Apply(std::string number);  // writes 1,234.5 with the marks of the present game
};

// As long as it lives, numbers are written as in the tables.
class PlainNumbers {
public:
    PlainNumbers();
    ~PlainNumbers();
    PlainNumbers(const PlainNumbers&) = delete;

private:
    NumberMarks _before;
};

}  // namespace engine
