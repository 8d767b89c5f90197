#include "engine/files/sealed_file.h"

#include <algorithm>
#include <array>
#include <optional>

#include <fmt/format.h>

#include "engine/files/disk.h"
#include "engine/log.h"

namespace engine {

namespace fs = std::filesystem;

static uint64_t Checksum(std::string_view text) {
    uint64_t h = 0xcbf29ce484222325;
    for (const char c : text) h = (h ^ static_cast<unsigned char>(c)) * 0x100000001b3;
    return h;
}

std::string Sealed(std::string text) { return text += fmt::format("\n#{:016x}\n", Checksum(text)); }

bool Unseal(std::string_view& text) {
    const size_t seal = text.rfind("\n#");
    if (seal == text.npos) return true;
    const std::string_view line = text.substr(seal + 2, 16);
    text = text.substr(0, seal);
    return line == fmt::format("{:016x}", Checksum(text));
}

static bool Parse(std::string_view text, Value& value) { return Unseal(text) && ParseJson(text, value); }

// Whether a file is undamaged, and so may become the backup. Its checksum tells; a file without one is parsed. A file on a bad sector
// counts as damaged.
static bool IsIntact(const fs::path& file) {
    std::string text;
    try {
        if (!disk::Read(file, text)) return false;
    } catch (const Unreadable& e) {
        if (e.code() != std::errc::io_error) throw;
        return false;
    }
    std::string_view body = text;
    Value ignored;
    return Unseal(body) && (body.size() < text.size() || ParseJson(body, ignored));
}

// A copy on a bad sector counts as damaged, and the other copy is read. If that is of no use either, Unreadable is thrown: the disk itself
// may have failed.
ReadStatus SealedFile::Read(std::string_view name, Value& value, bool* isOlder) const {
    const char* problem = "is missing";
    bool isThere = false;
    std::optional<Unreadable> silent;
    for (const fs::path& copy : {_file, Beside(".bak")}) {
        const bool isNewest = copy == _file;
        Value content;
        try {
            std::string text;
            if (!disk::Read(copy, text)) continue;
            isThere = true;
            if (isNewest) problem = "is damaged";
            if (!Parse(text, content) || (!name.empty() && !content.Find(name))) continue;
        } catch (const Unreadable& e) {
            if (e.code() != std::errc::io_error) throw;
            if (isNewest) problem = "cannot be read";
            silent = e;
            continue;
        }
        value = name.empty() ? std::move(content) : content[name];
        if (isOlder) *isOlder = !isNewest;
        if (!isNewest) LogError("{} {}; the last good copy is used", _file.string(), problem);
        return ReadStatus::Found;
    }
    if (silent) throw *silent;
    if (!isThere) return ReadStatus::Absent;
    LogError("{} is damaged, and there is no good copy of it", _file.string());
    return ReadStatus::Failed;
}

// Damaged files are kept for somebody who can mend them. The older ones may be less damaged, so each gets a name of its own, up to five: a
// broken disk must not fill up with them.
static std::array<fs::path, 5> BrokenFileNames(const fs::path& copy) {
    std::array<fs::path, 5> names;
    for (size_t i = 0; i < names.size(); ++i) names[i] = fs::path(copy) += i ? fmt::format(".{}.broken", i + 1) : ".broken";
    return names;
}

static std::error_code RenameToBroken(const fs::path& copy) {
    const auto names = BrokenFileNames(copy);
    const auto free = std::ranges::find_if(names, [](const fs::path& name) { return !disk::Size(name); });
    return disk::Rename(copy, free == names.end() ? names.back() : *free);
}

std::error_code SealedFile::RenameToBroken() const try {
    std::error_code problem;
    for (const fs::path& copy : {Beside(".bak"), _file})
        if (!problem && disk::Size(copy)) problem = engine::RenameToBroken(copy);
    return problem;
} catch (const Unreadable& e) { return e.code(); }

// Makes room for a new file: a sound one becomes the good copy, a damaged one is laid aside.
static std::error_code RetireOldFile(const fs::path& copy, const fs::path& goodCopy) try {
    if (!disk::Size(copy)) return {};
    if (!IsIntact(copy)) return RenameToBroken(copy);
    return goodCopy == copy ? std::error_code() : disk::Rename(copy, goodCopy);
} catch (const Unreadable& e) { return e.code(); }

// When the game is killed between the two renames only the backup is there, and Read() takes it.
std::error_code SealedFile::Replace(std::string_view text, bool keepsOld) const try {
    const fs::path backup = Beside(".bak"), fresh = Beside(".new");
    if (const auto problem = disk::Write(fresh, text, false)) return problem;
    const bool isFirst = !disk::Size(_file);
    if (keepsOld)
        if (const auto problem = RetireOldFile(_file, backup)) return problem;
    if (const auto problem = disk::Rename(fresh, _file)) return problem;
    // A file that is saved only once gets a good copy, too. An error here is ignored.
    if (isFirst || !disk::Size(backup)) disk::Write(backup, text, false);
    return {};
} catch (const Unreadable& e) { return e.code(); }

// Writes the file and its good copy (.bak) alike, as an older state of the files that are written this way is of no use. Both are replaced
// only when both new ones are on the disk, so that the text of a failed write is never read later.
std::error_code SealedFile::Write(const Value& value) const {
    const std::string text = Sealed(WriteJson(value, true));
    const fs::path copies[] = {_file, Beside(".bak")};
    const auto fresh = [](const fs::path& copy) { return fs::path(copy) += ".new"; };
    std::error_code problem, ignored;
    fs::create_directories(_file.parent_path(), ignored);
    for (const fs::path& copy : copies)
        if (!problem) problem = disk::Write(fresh(copy), text, true);
    const auto take = [&](const fs::path& copy) {
        const std::error_code inTheWay = RetireOldFile(copy, copy);
        return inTheWay ? inTheWay : disk::Rename(fresh(copy), copy);
    };
    if (!problem) problem = take(copies[0]);
    if (!problem) take(copies[1]);  // an error here is ignored: the first copy is written, and is the one that is read
    for (const fs::path& copy : copies) fs::remove(fresh(copy), ignored);
    disk::Sync(_file.parent_path());
    return problem;
}

std::error_code SealedFile::Remove() const {
    std::error_code problem;
    for (const fs::path& copy : {Beside(".bak"), _file}) {  // the good copy first: if it were left alone, it would be read as the file
        for (const fs::path& broken : BrokenFileNames(copy))
            if (!problem) fs::remove(broken, problem);
        if (!problem) fs::remove(copy, problem);
    }
    return problem;
}

bool SealedFile::HasGoodCopy() const { return IsIntact(Beside(".bak")); }

bool SealedFile::PrepareGoodCopy() const {
    std::string text;
    return IsIntact(_file) && disk::Read(_file, text) && !disk::Write(Beside(".bak.new"), text, false);
}

void SealedFile::StartSync() const {
    disk::StartSync(_file);
    disk::StartSync(Beside(".bak.new"));
}

// Puts the copy that PrepareGoodCopy() has written in the place of .bak, as soon as the disk has it. False when that failed.
bool SealedFile::ReplaceGoodCopy() const { return !disk::Sync(Beside(".bak.new")) && !disk::Rename(Beside(".bak.new"), Beside(".bak")); }

void SealedFile::DropPreparedCopy() const {
    std::error_code ignored;
    fs::remove(Beside(".bak.new"), ignored);
}

ReadStatus ReadFileWithBackup(const fs::path& file, Value& value) { return SealedFile(file).Read({}, value); }

bool WriteFileWithBackup(const fs::path& file, const Value& value) {
    const std::error_code problem = SealedFile(file).Write(value);
    if (problem) LogError("{} cannot be written and stays as it is: {}", file.string(), problem.message());
    return !problem;
}

}  // namespace engine
