#include "engine/files/journal.h"

#include <algorithm>

#include "engine/files/disk.h"
#include "engine/files/sealed_file.h"

namespace engine {

namespace fs = std::filesystem;

// Ignores a damaged batch at the end, because its save was never reported as done. A damaged batch before a sound one belongs to a save that was
// reported as done: then the journal counts as broken.
Journal::State Journal::Read() {
    Forget();
    std::string text;
    if (!disk::Read(_file, text)) return State::Absent;
    const std::lock_guard lock(_journaledFilesMutex);
    bool isTorn = false;
    for (size_t at = 0, end; at < text.size(); at = end) {
        end = std::min(text.find("\n#", at), text.size() - 1);
        end = std::min(text.find('\n', end + 1), text.size() - 1) + 1;
        std::string_view batch(text.data() + at, end - at);
        Value files;
        const bool isSound = Unseal(batch) && batch.size() < end - at && ParseJson(batch, files);
        if (isSound && isTorn) return State::Broken;
        isTorn = !isSound;
        if (isTorn) continue;
        for (const auto& [name, content] : files.AsMap()) _journaledFiles[name] = content;
        _length = static_cast<off_t>(end);
    }
    return State::Sound;
}

void Journal::RenameToBroken() {
    if (const auto problem = disk::Rename(_file, fs::path(_file) += ".broken")) throw Unreadable(_file, problem);
    Forget();
}

std::error_code Journal::Add(const Files& batch) try {
    Value fresh;  // the files that the journal lacks: it may have some of a batch that is tried again
    off_t behind = _length;
    // If the file was removed or cut short, a new one is written with everything that this journal has held so far.
    if (behind && disk::Size(_file).value_or(0) < behind) {
        for (const auto& [name, content] : _journaledFiles) fresh.Set(name, content);
        behind = 0;
    }
    for (const auto& [name, content] : batch) {
        const auto before = _journaledFiles.find(name);
        if (before == _journaledFiles.end() || before->second != content) fresh.Set(name, content);
    }
    if (fresh.AsMap().empty()) return {};
    const std::string text = Sealed(WriteJson(fresh));
    if (const auto problem = disk::Write(_file, text, true, behind)) return problem;
    if (!behind) disk::Sync(_file.parent_path());
    const std::lock_guard lock(_journaledFilesMutex);
    _length = behind + static_cast<off_t>(text.size());
    for (const auto& [name, content] : fresh.AsMap()) _journaledFiles[name] = content;
    return {};
} catch (const Unreadable& e) { return e.code(); }

std::optional<Value> Journal::Find(const std::string& name) const {
    const std::lock_guard lock(_journaledFilesMutex);
    const auto found = _journaledFiles.find(name);
    return found == _journaledFiles.end() ? std::nullopt : std::optional(found->second);
}

void Journal::Clear() {
    std::error_code ignored;
    fs::remove(_file, ignored);
    Forget();
}

void Journal::Forget() {
    const std::lock_guard lock(_journaledFilesMutex);
    _journaledFiles.clear();
    _length = 0;
}

}  // namespace engine
