#include <gtest/gtest.h>

#include <algorithm>
#include <vector>

#include "engine/log.h"
#include "support/expect_error.h"
#include "support/files_in_memory.h"

// All errors in the log that the running test expects: each ExpectError is listed here while it exists.
static std::vector<ExpectError*> s_expected;

// Errors in the log that do not fail a test: there is no network, an identity has an account already, the player has yet to choose between
// two saved games, or a test did not call Start.
static constexpr std::string_view kHarmlessErrors[] = {"[Check internet error]", "[FIREBASE AUTH] link error=10",
    "Can not save because is IsSelectedConflictData", "PLAYER AUTHENTICATION NULL"};

// Fails the running test when the game logs an error that is neither expected nor harmless.
class ErrorLogListener : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { engine::SetLogSink(CheckLine); }
    void OnTestEnd(const testing::TestInfo&) override { engine::SetLogSink({}); }

    static void CheckLine(engine::LogLevel level, std::string_view line) {
        if (level != engine::LogLevel::Error) return;
        bool isExpected = std::any_of(std::begin(kHarmlessErrors), std::end(kHarmlessErrors),
            [line](std::string_view words) { return line.find(words) != line.npos; });
        for (ExpectError* expected : s_expected)
            if (line.find(expected->_words) != line.npos) isExpected = true, ++expected->_loggedErrorCount;
        if (!isExpected) ADD_FAILURE() << "an error in the log: " << line;
    }
};

ExpectError::ExpectError(std::string_view words) : _words(words) {
    engine::FlushLog();
    s_expected.push_back(this);
}

ExpectError::~ExpectError() {
    engine::FlushLog();
    std::erase(s_expected, this);
    EXPECT_GT(_loggedErrorCount, 0) << "no error in the log says: " << _words;
}

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    KeepFilesInMemory();
    testing::UnitTest::GetInstance()->listeners().Append(new ErrorLogListener);
    return RUN_ALL_TESTS();
}
