#pragma once
// How the player's language writes numbers: 1,234.5 or 1.234,5. engine::Format and BigNumber follow it. Files, logs and other programs
// need plain numbers: write those with fmt, or while a PlainNumbers lives.
#include <string>

namespace engine {

struct NumberMarks {
    char point = '.', group = ',';
    static std::string Apply(std::string number);  // writes 1,234.5 with the marks of the present game
};

// While an object of this class exists, numbers are written as in the tables: 1,234.5.
class PlainNumbers {
public:
    PlainNumbers();
    ~PlainNumbers();
    PlainNumbers(const PlainNumbers&) = delete;

private:
    NumberMarks _before;
};

}  // namespace engine
