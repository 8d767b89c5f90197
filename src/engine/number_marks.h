#pragma once
// How the player's language writes numbers: 1,234.5 or 1.234,5. engine::Format and BigNumber follow it. Files, logs and other programs
// need plain numbers: write those with fmt, or while a PlainNumberScope lives.
#include <string>

namespace engine {

struct NumberMarks {  // the decimal point and the thousands separator
    char point = '.', group = ',';
    static std::string Apply(std::string number);  // turns 1,234.5 into the same number in the player's language
};

// While an object of this class exists, numbers are written as in the tables: 1,234.5.
class PlainNumberScope {
public:
    PlainNumberScope();
    ~PlainNumberScope();
    PlainNumberScope(const PlainNumberScope&) = delete;

private:
    NumberMarks _marksBefore;
};

}  // namespace engine
