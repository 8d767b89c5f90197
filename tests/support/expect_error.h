#pragma once
// An error in the log fails the test in which it is written. A test that provokes one says so before:
//
//   const ExpectError expected("cannot be read");  // any number of errors with these words, until the end of the scope; one at least
#include <string>
#include <string_view>

class ExpectError {
public:
    explicit ExpectError(std::string_view words);
    ExpectError(const ExpectError&) = delete;
    ~ExpectError();

private:
    friend class ErrorLogListener;
    const std::string _words;
    int _loggedErrorCount = 0;
};
