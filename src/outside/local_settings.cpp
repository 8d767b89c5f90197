#include "outside/local_settings.h"

#include <fcntl.h>
#include <openssl/rand.h>
#include <sys/file.h>
#include <unistd.h>

#include "engine/log.h"
#include "engine/templates.h"
#include "engine/text_lines.h"
#include "outside/outside.h"

namespace outside {

namespace fs = std::filesystem;
using namespace engine;

const fs::path& Folder() { return Game::Current().GetOptions().cloud; }

// Whether the local services answer. A file "unreachable" in their folder switches all of them off, to test the game without a network.
bool AreLocalServicesReachable() {
    std::error_code error;
    return Game::Current().GetDevice().HasNetwork() && !fs::exists(Folder() / "unreachable", error);
}

std::string MakeUnguessableText(size_t length, std::string_view letters) {
    const size_t even = 256 / letters.size() * letters.size();  // up to here each letter comes up equally often
    std::string text;
    while (text.size() < length) {
        unsigned char byte = 0;
        if (RAND_bytes(&byte, 1) != 1) throw std::runtime_error("the machine gives no random numbers");
        if (byte < even) text += letters[byte % letters.size()];
    }
    return text;
}

FolderLock::FolderLock(const fs::path& name, bool waits) {
    const fs::path file = Folder() / name;
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    // Locks a file and not the folder itself: if the saves lie in the same folder, the game has already locked that.
    _lockFile = open(file.c_str(), O_RDONLY | O_CREAT | O_CLOEXEC, 0600);
    int result = 0;
    while (_lockFile >= 0 && (result = flock(_lockFile, waits ? LOCK_EX : LOCK_EX | LOCK_NB)) != 0 && errno == EINTR) {}
    isHeldByAnother = result != 0 && errno == EWOULDBLOCK;
}
FolderLock::~FolderLock() {
    if (_lockFile >= 0) close(_lockFile);
}

bool CachedFile::Renew(const std::function<void()>& read) {
    const double now = Game::Current().UnscaledNow();
    if (now < _nextReadAt) return _hasBeenRead;
    try {
        read();
        _hasBeenRead = true;
        _nextReadAt = 0;
    } catch (const Unreadable& e) {
        if (_nextReadAt == 0) LogError("{}", e.what());
        _nextReadAt = now + 1;
    }
    return _hasBeenRead;
}

std::string LocalizedText(std::string_view key) {
    std::string text;
    if (const auto& translate = Game::Current().GetTemplates().translate) translate(key, text);
    return text;
}

// ---------------------------------------------------------------- what operators write

// Hands each "key = value" of a file to `read`. Mistakes are logged once, and again only when the file has changed: some are read often.
void ReadLines(const fs::path& file, const LineReader& read) {
    struct LoggedFiles {  // files whose mistakes, if any, have been logged, with the time of their last change
        std::map<fs::path, fs::file_time_type> files;
    };
    std::error_code error;
    const auto written = fs::last_write_time(file, error);
    if (error) return;
    const bool isTold = std::exchange(Game::Current().Of<LoggedFiles>().files[file], written) == written;
    const auto trim = [](std::string s) {
        const size_t from = s.find_first_not_of(" \t\r"), to = s.find_last_not_of(" \t\r");
        return from == s.npos ? std::string() : s.substr(from, to - from + 1);
    };
    for (const auto& [number, text] : TextLines(file)) {
        const std::string line = trim(text);
        if (line.empty() || line[0] == '#') continue;
        const size_t equals = std::min(line.find('='), line.size());
        const std::string key = trim(line.substr(0, equals)), value = trim(line.substr(std::min(equals + 1, line.size())));
        std::string problem;
        if (equals == line.size())
            problem = fmt::format("there is no = behind \"{}\"", key.substr(0, key.find_first_of(": \t")));  // what follows may be a secret
        else if (value.empty()) problem = fmt::format("nothing stands behind \"{} =\"", key);
        else if (const std::string unknown = read(key, value); !unknown.empty())
            problem = fmt::format("nobody knows what \"{}\" means here", unknown);
        if (!problem.empty() && !isTold) LogError("{}:{}: {}; the line does not count", file.string(), number, problem);
    }
}

// The functions that check the lines of the settings files, by the name of the file.
static auto& LineChecks() {
    struct LineCheckTable {  // maps a settings file's name to the function that checks its lines
        std::map<std::string, LineReader, std::less<>> files;
    };
    return Game::Current().Of<LineCheckTable>().files;
}
void SetLineCheck(std::string_view name, LineReader check) { LineChecks()[std::string(name)] = std::move(check); }
std::string CheckLine(std::string_view name, const std::string& key, const std::string& value) {
    const auto check = LineChecks().find(name);
    return check == LineChecks().end() ? std::string() : check->second(key, value);
}

Settings ReadSettings(std::string_view name) {
    Settings values;
    ReadLines(Folder() / name, [&](const std::string& key, const std::string& value) {
        std::string unknown = CheckLine(name, key, value);
        if (unknown.empty()) values[key] = value;
        return unknown;
    });
    return values;
}

bool IsNumber(const std::string& text, double from, double to) {
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    return !text.empty() && *end == 0 && number >= from && number <= to;
}

bool IsOneOf(std::string_view text, std::initializer_list<std::string_view> words) { return std::ranges::find(words, text) != words.end(); }

}  // namespace outside
