#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <functional>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include <fmt/format.h>

#include "engine/files.h"
#include "engine/files/disk.h"
#include "engine/files/journal.h"
#include "engine/files/sealed_file.h"
#include "engine/log.h"

// How a save survives a crash or a power cut: the batch is appended to the journal, and counts as saved once the journal has reached the
// disk. Only then are the files themselves replaced. If the game is killed in between, the next start replaces them from the journal.
//
// When the game ends or the journal has grown long, the store waits until the files and a good copy of each have reached the disk, and then
// clears the journal. Until then a .bak file may lack many saves, which are in the journal. A thread of its own does all the writing, so that no
// frame waits for a disk.

namespace engine {

namespace fs = std::filesystem;

// The name of the file for a record of any name: characters that a path could misread are written as % and their code.
static std::string FileName(std::string_view name) {
    std::string out;
    for (const char c : name)
        if (std::isalnum(static_cast<unsigned char>(c)) || c == '_' || c == '-') out += c;
        else out += fmt::format("%{:02x}", static_cast<unsigned char>(c));
    return out + ".json";
}

struct SaveStore::Data {
    using Batch = std::map<std::string, std::shared_ptr<const Value>>;  // by the file's name; null: remove the file
    const fs::path folder;
    Batch put;  // what Put() was given since the last commit; only the main thread uses it

    std::mutex mutex;
    std::condition_variable work, idle;  // there is something to write; an attempt to write has ended
    Batch waiting, writing;
    uint64_t asked = 0, tried = 0;  // attempts to write: how many were asked for, and how many were made
    bool stop = false;
    std::error_code problem;  // why the last attempt to write failed
    using Clock = std::chrono::steady_clock;
    static constexpr std::chrono::milliseconds kPatience{250};               // how long the end of the game may wait for a slow disk
    std::atomic<Clock::time_point> exitDeadline = Clock::time_point::max();  // when the ending game stops waiting for the disk
    std::thread thread;

    Journal journal{folder / "journal"};            // only the writing thread uses it, once Begin() is done
    static constexpr off_t kLongJournal = 1 << 20;  // bytes that are added to the journal before it is emptied
    off_t flushAtLength = kLongJournal;             // bytes: a longer journal is written into the files and emptied

    explicit Data(fs::path where) : folder(std::move(where)) {}
    SealedFile File(std::string_view name) const { return SealedFile(folder / FileName(name)); }

    // ---- the beginning

    // Begin() takes over what the last run of the game left in the journal. Reading and writing have to wait for that, so both call it
    // first. It throws Unreadable while the journal cannot be read.
    std::mutex recoveryMutex;
    std::atomic<bool> hasBegun = false;
    int ioErrors = 0;
    static constexpr int kIoErrorLimit = 4;  // failed attempts after which the journal may count as lying on a bad sector
    void Begin() {
        const std::lock_guard lock(recoveryMutex);
        if (hasBegun) return;
        try {
            Recover();
        } catch (const Unreadable& e) {
            if (e.file != journal.Path() || e.code() != std::errc::io_error || ++ioErrors < kIoErrorLimit || !IsJournalOnBadSector()) throw;
            LogError("the journal of the saves lies on a bad place of the disk; the files count as they are");
            journal.RenameToBroken();
        }
        hasBegun = true;
    }

    // Whether the journal cannot be read because it lies on a bad sector: another file of the folder can be read then. Begin() goes on
    // without such a journal, as the game could never start again otherwise.
    bool IsJournalOnBadSector() const {
        std::string text;
        std::error_code ignored;
        for (const auto& entry : fs::directory_iterator(folder, ignored)) {
            if (entry.path().extension() != ".json") continue;
            disk::Read(entry.path(), text);
            break;
        }
        try {
            disk::Read(journal.Path(), text);
            return false;
        } catch (const Unreadable& e) { return e.code() == std::errc::io_error; }
    }

    // Puts the files in order if the last run was cut off: writes what the journal still holds, and removes half-written files.
    void Recover() {
        std::error_code ignored;
        const Journal::State state = journal.Read();
        if (state == Journal::State::Broken) {
            LogError("the journal of the saves is damaged; the last good copies are used");
            journal.RenameToBroken();
        }
        if (state == Journal::State::Sound) {
            bool good = true;
            for (const auto& [name, content] : journal.JournaledFiles()) good = !ReplaceOrRemove(name, content, true) && good;
            if (!good) RewriteLater(journal.JournaledFiles());
        }
        if (state != Journal::State::Absent) ReplaceDamagedBackups();
        for (const auto& entry : fs::directory_iterator(folder, ignored))
            if (entry.path().extension() == ".new") fs::remove(entry.path(), ignored);
    }

    // Hands the files of the journal to the writing thread, which writes them with its next batch. Called at the start if one of them could
    // not be replaced, such as on a full disk.
    void RewriteLater(const Journal::Files& files) {
        const std::lock_guard lock(mutex);
        for (const auto& [name, content] : files) {
            Value value;
            if (Open(name, content, value)) waiting.try_emplace(name, content.IsNull() ? nullptr : std::make_shared<const Value>(value));
        }
        ++asked;
    }

    // Unpacks the entry of a file in the journal; a removed file gives null. False when it is damaged.
    static bool Open(const std::string& name, const Value& content, Value& value) {
        std::string_view text = content.AsText();
        Value entry;
        if (!content.IsNull() && (!Unseal(text) || !ParseJson(text, entry))) return false;
        value = entry[name];
        return true;
    }

    // Makes those good copies anew that a power cut has damaged before they had reached the disk.
    void ReplaceDamagedBackups() const {
        std::error_code ignored;
        for (const auto& entry : fs::directory_iterator(folder, ignored)) {
            if (entry.path().extension() != ".json") continue;
            const SealedFile file(entry.path());
            if (!file.HasGoodCopy() && file.PrepareGoodCopy()) file.ReplaceGoodCopy();
        }
    }

    // ---- writing

    // Writes the file anew, or removes it if `content` is null. keepsOld: the old text is kept as the backup (.bak).
    std::error_code ReplaceOrRemove(const std::string& name, const Value& content, bool keepsOld) const {
        return content.IsNull() ? File(name).Remove() : File(name).Replace(content.AsText(), keepsOld);
    }

    // Waits until the files and their good copies have reached the disk, and clears the journal. It stays when the disk is full, as it has
    // what the copies lack, and when the disk is slow while the game ends: the next start finds all in it.
    void FlushAndClearJournal() {
        if (!hasBegun || !journal.Length()) return;
        bool good = true;
        std::vector<SealedFile> files;
        for (const auto& [name, content] : journal.JournaledFiles()) {
            if (content.IsNull()) continue;
            const SealedFile file = File(name);
            if (file.PrepareGoodCopy()) files.push_back(file);
            else good = false;
            file.StartSync();
        }
        for (const SealedFile& file : files) {
            if (Clock::now() > exitDeadline.load()) {
                for (const SealedFile& left : files) left.DropPreparedCopy();
                return;
            }
            good = !disk::Sync(file.Path()) && file.ReplaceGoodCopy() && good;
        }
        good = !disk::Sync(folder) && good;
        flushAtLength = good ? kLongJournal : journal.Length() + kLongJournal;
        if (good) journal.Clear();
    }

    std::error_code Write(const Batch& batch) {
        Begin();
        Journal::Files files;
        // For each name: whether the file that will be replaced has surely reached the disk, so that it may be kept as the good copy.
        std::map<std::string, bool> keepsOld;
        for (const auto& [name, value] : batch) {
            Value entry;
            if (value) entry.Set(name, *value);
            files[name] = value ? Value(Sealed(WriteJson(entry))) : Value();
            keepsOld[name] = !journal.JournaledFiles().contains(name);
        }
        if (const auto problem = journal.Add(files)) return problem;
        std::error_code problem;
        for (const auto& [name, content] : files)
            if (const auto one = ReplaceOrRemove(name, content, keepsOld[name])) problem = one;
        return problem;
    }

    // Runs a step of writing and returns its error. If the step throws Unreadable, because a file cannot be read now, that is returned as an
    // error, too, and the file is not replaced.
    static std::error_code Try(const std::function<std::error_code()>& step) {
        try {
            return step();
        } catch (const Unreadable& e) { return e.code(); }
    }

    // The writing thread. What could not be written stays in `waiting`, where it is read from, and is tried
    // again with what comes next, or after a second.
    void Run() {
        const auto settle = [this] { return FlushAndClearJournal(), std::error_code(); };
        std::unique_lock lock(mutex);
        for (;;) {
            const auto isAsked = [this] { return stop || asked != tried; };
            if (problem) work.wait_for(lock, std::chrono::seconds(1), isAsked);
            else work.wait(lock, isAsked);
            if (waiting.empty()) {
                if (stop) return void(Try(settle));
                tried = asked;
                idle.notify_all();
                continue;
            }
            writing = std::exchange(waiting, {});
            const uint64_t attempt = asked;
            lock.unlock();
            const std::error_code now = Try([this] { return Write(writing); });
            lock.lock();
            if (now) waiting.merge(writing);  // values that were put meanwhile are newer, and stay
            writing.clear();
            if (now && now != problem) LogError("the saves could not be written to {}: {}", folder.string(), now.message());
            problem = now;
            tried = attempt;
            idle.notify_all();
            if (now && stop) return;
            if (!now && journal.Length() > flushAtLength) {
                lock.unlock();
                Try(settle);
                lock.lock();
            }
        }
    }
};

SaveStore::SaveStore(fs::path folder) : _data(std::make_unique<Data>(std::move(folder))) {
    std::error_code error;
    fs::create_directories(_data->folder, error);
    if (error) LogError("the folder {} for the saves cannot be made: {}", _data->folder.string(), error.message());
    try {
        _data->Begin();
    } catch (const Unreadable& e) { LogError("{}", e.what()); }  // Read() tries again, and throws it
    _data->thread = std::thread([this] { _data->Run(); });
}

SaveStore::~SaveStore() {
    Commit();
    _data->exitDeadline = Data::Clock::now() + Data::kPatience;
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
    _data->Begin();
    if (const auto held = _data->journal.Find(key)) {
        if (Data::Open(key, *held, value)) return held->IsNull() ? ReadStatus::Absent : ReadStatus::Found;
    }
    return _data->File(name).Read(name, value, isOlder);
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
    return !_data->problem;
}

std::error_code SaveStore::LastProblem() const {
    const std::lock_guard lock(_data->mutex);
    return _data->problem;
}

}  // namespace engine
