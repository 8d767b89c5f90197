#include "engine/files/journal.h"

#include <algorithm>

#include "engine/files/disk.h"
#include "engine/files/sealed_file.h"

namespace engine {

namespace fs = std::filesystem;

bool Journal::IsThere() const {
    std::error_code error;
    return fs::exists(_file, error);
}

// A last batch that is torn never counted. One in the middle did: then the journal is of no use.
bool Journal::Read() {
    std::string text;
    if (!disk::Read(_file, text)) return false;
    bool isTorn = false;
    for (size_t at = 0, end; at < text.size(); at = end) {
        end = std::min(text.find("\n#", at), text.size() - 1);
        end = std::min(text.find('\n', end + 1), text.size() - 1) + 1;
        std::string_view batch(text.data() + at, end - at);
        Value files;
        const bool isSound = Unseal(batch) && batch.size() < end - at && ParseJson(batch, files);
        if (isSound && isTorn) return false;
        isTorn = !isSound;
        if (isTorn) continue;
        for (const auto& [name, content] : files.AsMap()) _held[name] = content;
        _length = static_cast<off_t>(end);
    }
    return true;
}

void Journal::LayAside() {
    std::error_code error;
    fs::rename(_file, fs::path(_file) += ".broken", error);
    _held.clear();
    _length = 0;
}

bool Journal::Add(const Files& batch) {
    Value fresh;  // what it lacks; a second attempt has it there already
    std::error_code error;
    if (static_cast<off_t>(fs::file_size(_file, error)) < _length) {  // somebody took it away: it begins anew
        for (const auto& [name, content] : _held) fresh.Set(name, content);
        _length = 0;
    }
    for (const auto& [name, content] : batch) {
        const auto before = _held.find(name);
        if (before == _held.end() || before->second != content) fresh.Set(name, content);
    }
    if (fresh.AsMap().empty()) return true;
    const std::string text = Sealed(WriteJson(fresh));
    if (!disk::Write(_file, text, true, _length)) return false;
    if (!_length) disk::Sync(_file.parent_path());
    _length += static_cast<off_t>(text.size());
    for (const auto& [name, content] : fresh.AsMap()) _held[name] = content;
    return true;
}

void Journal::Clear() {
    std::error_code error;
    fs::remove(_file, error);
    _held.clear();
    _length = 0;
}

}  // namespace engine
