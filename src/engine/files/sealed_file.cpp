#include "engine/files/sealed_file.h"

#include <fmt/format.h>

#include "engine/files/disk.h"
#include "engine/log.h"

namespace engine {

namespace fs = std::filesystem;

static uint64_t Sum(std::string_view text) {
    uint64_t h = 0xcbf29ce484222325;
    for (const char c : text) h = (h ^ static_cast<unsigned char>(c)) * 0x100000001b3;
    return h;
}

std::string Sealed(std::string text) { return text += fmt::format("\n#{:016x}\n", Sum(text)); }

bool Unseal(std::string_view& text) {
    const size_t seal = text.rfind("\n#");
    if (seal == text.npos) return true;
    const std::string_view line = text.substr(seal + 2, 16);
    text = text.substr(0, seal);
    return line == fmt::format("{:016x}", Sum(text));
}

static bool Parse(const fs::path& file, Value& value) {
    std::string text;
    if (!disk::Read(file, text)) return false;
    std::string_view body = text;
    return Unseal(body) && ParseJson(body, value);
}

// Whether a file may become the good copy. Its sum says it; one that lacks it is read.
static bool IsSound(const fs::path& file) {
    std::string text;
    if (!disk::Read(file, text)) return false;
    std::string_view body = text;
    Value ignored;
    return Unseal(body) && (body.size() < text.size() || ParseJson(body, ignored));
}

ReadStatus SealedFile::Read(std::string_view name, Value& value, bool* isOlder) const {
    const fs::path backup = Beside(".bak");
    std::error_code error, backupError;
    const bool isThere = fs::exists(_file, error), hasBackup = fs::exists(backup, backupError);
    if (!isThere && !hasBackup) return error || backupError ? ReadStatus::Failed : ReadStatus::Absent;
    for (const fs::path& copy : {_file, backup}) {
        Value content;
        if (!Parse(copy, content) || (!name.empty() && !content.Find(name))) continue;
        value = name.empty() ? std::move(content) : content[name];
        if (isOlder) *isOlder = copy != _file;
        if (copy != _file) LogError("{} {}; the last good copy is used", _file.string(), isThere ? "cannot be read" : "is missing");
        return ReadStatus::Found;
    }
    LogError("{} cannot be read, and there is no good copy of it", _file.string());
    return ReadStatus::Failed;
}

// A kill between the two renames leaves the backup alone, which is read then.
bool SealedFile::Replace(std::string_view text, bool keepsOld) const {
    const fs::path backup = Beside(".bak"), fresh = Beside(".new");
    std::error_code error;
    if (!disk::Write(fresh, text, false)) return false;
    const bool isFirst = !fs::exists(_file, error);
    // A broken one never becomes the good copy; it stays for whoever can mend it.
    if (!isFirst && keepsOld) fs::rename(_file, IsSound(_file) ? backup : Beside(".broken"), error);
    fs::rename(fresh, _file, error);
    const bool good = !error;
    if (isFirst || !fs::exists(backup, error)) disk::Write(backup, text, false);  // what is saved only once has a good copy, too
    return good;
}

// It is written seldom, and an older one helps nobody: both copies are the newest. Nothing takes the place of an old one before there
// was room for both, so what failed never counts later.
bool SealedFile::Write(const Value& value) const {
    const std::string text = Sealed(WriteJson(value, true));
    const fs::path copies[] = {_file, Beside(".bak")};
    const auto fresh = [](const fs::path& copy) { return fs::path(copy) += ".new"; };
    std::error_code error;
    fs::create_directories(_file.parent_path(), error);
    bool good = disk::Write(fresh(copies[0]), text, true) && disk::Write(fresh(copies[1]), text, true);
    for (const fs::path& copy : copies) {
        if (!good) break;
        if (fs::exists(copy, error) && !IsSound(copy)) fs::rename(copy, Beside(".broken"), error);
        fs::rename(fresh(copy), copy, error);
        good = !error || copy != _file;
    }
    if (!good) LogError("{} cannot be written and stays as it is", _file.string());
    for (const fs::path& copy : copies) fs::remove(fresh(copy), error);
    disk::Sync(_file.parent_path());
    return good;
}

void SealedFile::Remove() const {
    std::error_code error;
    for (const char* end : {"", ".bak", ".broken"}) fs::remove(Beside(end), error);
}

bool SealedFile::HasGoodCopy() const { return IsSound(Beside(".bak")); }

bool SealedFile::PrepareGoodCopy() const {
    std::string text;
    return IsSound(_file) && disk::Read(_file, text) && disk::Write(Beside(".bak.new"), text, false);
}

void SealedFile::StartSync() const {
    disk::StartSync(_file);
    disk::StartSync(Beside(".bak.new"));
}

// What happens to the file afterwards costs nothing.
bool SealedFile::TakeGoodCopy() const {
    std::error_code error;
    if (!disk::Sync(Beside(".bak.new"))) return false;
    fs::rename(Beside(".bak.new"), Beside(".bak"), error);
    return !error;
}

void SealedFile::DropGoodCopy() const {
    std::error_code error;
    fs::remove(Beside(".bak.new"), error);
}

ReadStatus ReadSafeFile(const fs::path& file, Value& value) { return SealedFile(file).Read({}, value); }
bool WriteSafeFile(const fs::path& file, const Value& value) { return SealedFile(file).Write(value); }

}  // namespace engine
