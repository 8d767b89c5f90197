#include "engine/files.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdio>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include <fmt/format.h>

#include "engine/log.h"

// How a batch survives anything: first it is written behind all others into a journal, which reaches the disk. From that moment the
// batch counts. Then the files themselves are replaced. When the game was killed on the way, the next start finds the journal and does
// the replacing again.
//
// Disks sleep badly when they are asked to write at once. So nothing is but the journal, once for each save. The files, and a good copy
// of each, reach the disk when the game ends or the journal has grown long, and it begins anew. Until then a .bak may lack many saves;
// the journal has them.

namespace engine {

namespace fs = std::filesystem;

static uint64_t Sum(std::string_view text) {
    uint64_t h = 0xcbf29ce484222325;
    for (const char c : text) h = (h ^ static_cast<unsigned char>(c)) * 0x100000001b3;
    return h;
}

// Any name becomes a plain file name.
static std::string FileName(std::string_view name) {
    std::string out;
    for (const char c : name)
        if (std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '-') out += c;
        else out += fmt::format("%{:02x}", static_cast<unsigned char>(c));
    return out + ".json";
}

static bool ReadAll(const fs::path& file, std::string& text) {
    std::FILE* in = std::fopen(file.c_str(), "rb");
    if (!in) return false;
    char buffer[65536];
    text.clear();
    for (size_t n; (n = std::fread(buffer, 1, sizeof buffer, in)) > 0;) text.append(buffer, n);
    const bool good = !std::ferror(in);
    std::fclose(in);
    return good;
}

// Behind the first so many bytes, which stay.
static bool WriteAll(const fs::path& file, std::string_view text, bool sync, off_t behind = 0) {
    const int out = open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (out < 0) return false;
    bool good = ftruncate(out, behind) == 0 && lseek(out, behind, SEEK_SET) == behind;
    for (size_t at = 0; good && at < text.size();) {
        const ssize_t n = write(out, text.data() + at, text.size() - at);
        if (n > 0) at += static_cast<size_t>(n);
        else good = n < 0 && errno == EINTR;
    }
    if (sync) good = fsync(out) == 0 && good;
    return close(out) == 0 && good;
}

static bool SyncFile(const fs::path& path) {
    const int f = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (f < 0) return false;
    const bool good = fsync(f) == 0;
    close(f);
    return good;
}

// Many files reach the disk together, as soon as all of them are on their way.
static void SendToDisk(const fs::path& path) {
    const int f = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (f < 0) return;
    sync_file_range(f, 0, 0, SYNC_FILE_RANGE_WRITE);
    close(f);
}

// The text of a file ends with a line that tells its sum; one edited by hand may lack it.
static std::string Sealed(std::string text) { return text += fmt::format("\n#{:016x}\n", Sum(text)); }

static bool Unseal(std::string_view& text) {
    const size_t seal = text.rfind("\n#");
    if (seal == text.npos) return true;
    const std::string_view line = text.substr(seal + 2, 16);
    text = text.substr(0, seal);
    return line == fmt::format("{:016x}", Sum(text));
}

static bool Parse(const fs::path& file, Value& value) {
    std::string text;
    if (!ReadAll(file, text)) return false;
    std::string_view body = text;
    return Unseal(body) && ParseJson(body, value);
}

// Whether a file may become the good copy. Its sum says it; one that lacks it is read.
static bool IsSound(const fs::path& file) {
    std::string text;
    if (!ReadAll(file, text)) return false;
    std::string_view body = text;
    Value ignored;
    return Unseal(body) && (body.size() < text.size() || ParseJson(body, ignored));
}

// A kill between the two renames leaves the backup alone, which is read then.
static bool Replace(const fs::path& file, std::string_view text, bool keepsOld) {
    const fs::path backup = fs::path(file) += ".bak", fresh = fs::path(file) += ".new";
    std::error_code error;
    if (!WriteAll(fresh, text, false)) return false;
    const bool isFirst = !fs::exists(file, error);
    // A broken one never becomes the good copy; it stays for whoever can mend it.
    if (!isFirst && keepsOld) fs::rename(file, IsSound(file) ? backup : fs::path(file) += ".broken", error);
    fs::rename(fresh, file, error);
    const bool good = !error;
    if (isFirst || !fs::exists(backup, error)) WriteAll(backup, text, false);  // what is saved only once has a good copy, too
    return good;
}

static fs::path FreshBackup(const fs::path& file) { return fs::path(file) += ".bak.new"; }
static bool CopyToFreshBackup(const fs::path& file) {
    std::string text;
    return IsSound(file) && ReadAll(file, text) && WriteAll(FreshBackup(file), text, false);
}
// What happens to the file afterwards costs nothing.
static bool TakeFreshBackup(const fs::path& file) {
    std::error_code error;
    if (!SyncFile(FreshBackup(file))) return false;
    fs::rename(FreshBackup(file), fs::path(file) += ".bak", error);
    return !error;
}

// A file of a SaveStore holds its value under its name.
static ReadStatus ReadNewest(const fs::path& file, std::string_view name, Value& value, bool* isOlder) {
    const fs::path backup = fs::path(file) += ".bak";
    std::error_code error, backupError;
    const bool isThere = fs::exists(file, error), hasBackup = fs::exists(backup, backupError);
    if (!isThere && !hasBackup) return error || backupError ? ReadStatus::Failed : ReadStatus::Absent;
    for (const fs::path& copy : {file, backup}) {
        Value content;
        if (!Parse(copy, content) || (!name.empty() && !content.Find(name))) continue;
        value = name.empty() ? std::move(content) : content[name];
        if (isOlder) *isOlder = copy != file;
        if (copy != file) LogError("{} {}; the last good copy is used", file.string(), isThere ? "cannot be read" : "is missing");
        return ReadStatus::Found;
    }
    LogError("{} cannot be read, and there is no good copy of it", file.string());
    return ReadStatus::Failed;
}

ReadStatus ReadSafeFile(const fs::path& file, Value& value) { return ReadNewest(file, {}, value, nullptr); }

// It is written seldom, and an older one helps nobody: both copies are the newest. Nothing takes the place of an old one before there
// was room for both, so what failed never counts later.
bool WriteSafeFile(const fs::path& file, const Value& value) {
    const std::string text = Sealed(WriteJson(value, true));
    const fs::path copies[] = {file, fs::path(file) += ".bak"};
    const auto fresh = [](const fs::path& copy) { return fs::path(copy) += ".new"; };
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    bool good = WriteAll(fresh(copies[0]), text, true) && WriteAll(fresh(copies[1]), text, true);
    for (const fs::path& copy : copies) {
        if (!good) break;
        if (fs::exists(copy, error) && !IsSound(copy)) fs::rename(copy, fs::path(file) += ".broken", error);
        fs::rename(fresh(copy), copy, error);
        good = !error || copy != file;
    }
    if (!good) LogError("{} cannot be written and stays as it is", file.string());
    for (const fs::path& copy : copies) fs::remove(fresh(copy), error);
    SyncFile(file.parent_path());
    return good;
}

struct SaveStore::Data {
    using Batch = std::map<std::string, std::shared_ptr<const Value>>;  // null: remove it
    fs::path folder;
    Batch put;  // since the last commit; only the main thread's

    std::mutex mutex;
    std::condition_variable work, idle;
    Batch waiting, writing;
    uint64_t asked = 0, tried = 0;  // attempts to write
    bool stop = false, failed = false;
    using Clock = std::chrono::steady_clock;
    static constexpr std::chrono::milliseconds kPatience{250};  // of who leaves
    std::atomic<Clock::time_point> leavesAt = Clock::time_point::max();
    std::thread thread;

    fs::path Journal() const { return folder / "journal"; }

    bool Apply(const std::string& name, const Value& content, bool keepsOld) {
        const fs::path file = folder / FileName(name);
        if (!content.IsNull()) return Replace(file, content.AsText(), keepsOld);
        std::error_code error;
        for (const char* end : {"", ".bak", ".broken"}) fs::remove(fs::path(file) += end, error);
        return true;
    }

    // What a full disk keeps out of the files is read from here, and written together with what comes next.
    void TakeUp(const std::map<std::string, Value>& files) {
        for (const auto& [name, content] : files) {
            std::string_view text = content.AsText();
            Value entry;
            if (content.IsNull()) waiting[name] = nullptr;
            else if (Unseal(text) && ParseJson(text, entry)) waiting[name] = std::make_shared<const Value>(entry[name]);
        }
        ++asked;
    }

    // What the journal holds of each file, and how long it is; only the writing thread's.
    std::map<std::string, Value> journaled;
    static constexpr off_t kLongJournal = 1 << 20;
    off_t journalLength = 0, settleAt = kLongJournal;

    // A last batch that is torn never counted. One in the middle did: then the journal is of no use.
    bool ReadJournal() {
        std::string text;
        if (!ReadAll(Journal(), text)) return false;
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
            for (const auto& [name, content] : files.AsMap()) journaled[name] = content;
            journalLength = static_cast<off_t>(end);
        }
        return true;
    }

    void Recover() {
        std::error_code error;
        if (fs::exists(Journal(), error)) {
            if (!ReadJournal()) {
                LogError("the journal of the saves cannot be read; the last good copies are used");
                fs::rename(Journal(), folder / "journal.broken", error);
                journaled.clear();
                journalLength = 0;
            } else {
                bool good = true;
                for (const auto& [name, content] : journaled) good = Apply(name, content, true) && good;
                if (!good) TakeUp(journaled);
            }
            // Without power, copies that had not reached the disk are torn.
            for (const auto& entry : fs::directory_iterator(folder, error))
                if (entry.path().extension() == ".json" && !IsSound(fs::path(entry) += ".bak") && CopyToFreshBackup(entry))
                    TakeFreshBackup(entry);
        }
        for (const auto& entry : fs::directory_iterator(folder, error))
            if (entry.path().extension() == ".new") fs::remove(entry.path(), error);
    }

    // The files and their good copies reach the disk: the journal may go. On a full disk it stays, for it has what the copies lack; and on
    // a slow one when the player leaves: nobody waits for it, and the next start finds all in it.
    void SettleAll() {
        if (!journalLength) return;
        bool good = true;
        std::vector<fs::path> files;
        for (const auto& [name, content] : journaled) {
            if (content.IsNull()) continue;
            const fs::path file = folder / FileName(name);
            if (CopyToFreshBackup(file)) files.push_back(file);
            else good = false;
            for (const fs::path& copy : {file, FreshBackup(file)}) SendToDisk(copy);
        }
        for (const fs::path& file : files) {
            if (Clock::now() > leavesAt.load()) {
                std::error_code error;
                for (const fs::path& left : files) fs::remove(FreshBackup(left), error);
                return;
            }
            SyncFile(file);
            good = TakeFreshBackup(file) && good;
        }
        SyncFile(folder);
        settleAt = good ? kLongJournal : journalLength + kLongJournal;
        if (!good) return;
        std::error_code error;
        fs::remove(Journal(), error);
        journaled.clear();
        journalLength = 0;
    }

    bool Write(const Batch& batch) {
        Value fresh;  // what the journal lacks; a second attempt has it there already
        std::error_code error;
        if (static_cast<off_t>(fs::file_size(Journal(), error)) < journalLength) {  // somebody took it away: it begins anew
            for (const auto& [name, content] : journaled) fresh.Set(name, content);
            journalLength = 0;
        }
        std::map<std::string, bool> changed;  // and whether the file before it has reached the disk
        for (const auto& [name, value] : batch) {
            Value entry;
            if (value) entry.Set(name, *value);
            Value content = value ? Value(Sealed(WriteJson(entry))) : Value();
            const auto before = journaled.find(name);
            changed[name] = before == journaled.end();
            if (before == journaled.end() || before->second != content) fresh.Set(name, std::move(content));
        }
        if (!fresh.AsMap().empty()) {
            const std::string text = Sealed(WriteJson(fresh));
            if (!WriteAll(Journal(), text, true, journalLength)) return false;
            if (!journalLength) SyncFile(folder);
            journalLength += static_cast<off_t>(text.size());
            for (const auto& [name, content] : fresh.AsMap()) journaled[name] = content;
        }
        bool good = true;
        for (const auto& [name, keepsOld] : changed) good = Apply(name, journaled[name], keepsOld) && good;
        return good;
    }

    // What could not be written stays in `waiting`, where it is read from, and is tried again with what comes next, or after a second.
    void Run() {
        std::unique_lock lock(mutex);
        for (;;) {
            const auto isAsked = [this] { return stop || asked != tried; };
            if (failed) work.wait_for(lock, std::chrono::seconds(1), isAsked);
            else work.wait(lock, isAsked);
            if (waiting.empty()) {
                if (stop) return SettleAll();
                tried = asked;
                idle.notify_all();
                continue;
            }
            writing = std::exchange(waiting, {});
            const uint64_t attempt = asked;
            lock.unlock();
            const bool good = Write(writing);
            lock.lock();
            if (!good) waiting.merge(writing);  // newer ones stay
            writing.clear();
            if (!good && !failed) LogError("the saves could not be written to {}", folder.string());
            failed = !good;
            tried = attempt;
            idle.notify_all();
            if (!good && stop) return;
            if (good && journalLength > settleAt) {
                lock.unlock();
                SettleAll();
                lock.lock();
            }
        }
    }
};

SaveStore::SaveStore(fs::path folder) : _data(std::make_unique<Data>()) {
    _data->folder = std::move(folder);
    std::error_code error;
    fs::create_directories(_data->folder, error);
    if (error) LogError("the folder {} for the saves cannot be made: {}", _data->folder.string(), error.message());
    _data->Recover();
    _data->thread = std::thread([this] { _data->Run(); });
}

SaveStore::~SaveStore() {
    Commit();
    _data->leavesAt = Data::Clock::now() + Data::kPatience;
    {
        const std::lock_guard lock(_data->mutex);
        _data->stop = true;
    }
    _data->work.notify_all();
    _data->thread.join();
}

ReadStatus SaveStore::Read(std::string_view name, Value& value, bool* isOlder) {
    const std::string key(name);
    const auto take = [&](const Data::Batch& batch, ReadStatus& status) {
        const auto it = batch.find(key);
        if (it == batch.end()) return false;
        if (it->second) value = *it->second;
        status = it->second ? ReadStatus::Found : ReadStatus::Absent;
        return true;
    };
    ReadStatus status{};
    if (take(_data->put, status)) return status;
    {
        const std::lock_guard lock(_data->mutex);
        if (take(_data->waiting, status) || take(_data->writing, status)) return status;
    }
    return ReadNewest(_data->folder / FileName(name), name, value, isOlder);
}

void SaveStore::Put(std::string_view name, Value value) { _data->put[std::string(name)] = std::make_shared<const Value>(std::move(value)); }
void SaveStore::Remove(std::string_view name) { _data->put[std::string(name)] = nullptr; }

void SaveStore::Commit() {
    if (_data->put.empty()) return;
    {
        const std::lock_guard lock(_data->mutex);
        for (auto& [name, value] : _data->put) _data->waiting[name] = std::move(value);
        ++_data->asked;
    }
    _data->put.clear();
    _data->work.notify_all();
}

bool SaveStore::Flush() {
    Commit();
    std::unique_lock lock(_data->mutex);
    if (!_data->waiting.empty()) {  // what could not be written before is tried now
        ++_data->asked;
        _data->work.notify_all();
    }
    _data->idle.wait(lock, [this, attempt = _data->asked] { return _data->tried >= attempt; });
    return !_data->failed;
}

bool SaveStore::LastCommitFailed() const {
    const std::lock_guard lock(_data->mutex);
    return _data->failed;
}

// ---------------------------------------------------------------- preferences

static constexpr std::string_view kPreferences = "preferences";

Preferences::Preferences(SaveStore& store) : _store(store) { store.Read(kPreferences, _values); }

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) const {
    const Value* v = _values.Find(key);
    return v && v->IsText() ? v->AsText() : std::string(otherwise);
}

int64_t Preferences::GetInt(std::string_view key, int64_t otherwise) const { return _values[key].AsInt(otherwise); }

void Preferences::Set(std::string_view key, Value value) {
    _values.Set(key, std::move(value));
    _store.Put(kPreferences, _values);
    _store.Commit();
}

void Preferences::Remove(std::string_view key) {
    Value::Map left;
    for (const auto& entry : _values.AsMap())
        if (entry.first != key) left.push_back(entry);
    _values = std::move(left);
    _store.Put(kPreferences, _values);
    _store.Commit();
}

}  // namespace engine
