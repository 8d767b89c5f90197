#pragma once
// The player's files. All values that SaveStore::Put() was given since the last commit are written together, and count all or not at all,
// whenever the power fails. The last good copy of each file stays beside it and is used when the newer one cannot be read.
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>
#include <system_error>

#include "engine/value.h"

namespace engine {

// The result of reading a file. Failed: both the file and its good copy are damaged.
enum class ReadStatus { Found, Absent, Failed };

// Thrown by whoever reads a file that is there and cannot be read now: it is another user's, or its disk or network does not answer.
// What is in it counts as unknown, never as absent or damaged, and the file is not overwritten.
struct Unreadable : std::system_error {
    Unreadable(const std::filesystem::path& file, std::error_code problem);
    std::filesystem::path file;
};

// Read and write a single file that is as safe as those of a SaveStore: with a checksum, and a good copy beside it. Written at once.
ReadStatus ReadFileWithBackup(const std::filesystem::path& file, Value& value);
bool WriteFileWithBackup(const std::filesystem::path& file, const Value& value);

// The player's files. What was put since the last commit is written together: all of it or nothing.
class SaveStore {
public:
    explicit SaveStore(std::filesystem::path folder);
    ~SaveStore();  // waits for the last commit

    // Reads the value that was put last under this name, committed or not. `isOlder` tells whether the newest copy was lost. Throws Unreadable.
    ReadStatus Read(std::string_view name, Value& value, bool* isOlder = nullptr);
    void Put(std::string_view name, Value value);
    void Remove(std::string_view name);
    void Commit();                        // hands the batch to the writing thread and returns at once
    bool Flush();                         // commits and waits until it is on the disk; false when that failed
    std::error_code LastProblem() const;  // the error of the last attempt to write; none if it succeeded

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

// Small settings of the device, not of a player: language, session id. While they cannot be read each has its default.
class Preferences {
public:
    explicit Preferences(SaveStore& store);
    void Read();  // reads the file if the constructor could not; throws Unreadable. Values that were set meanwhile stay
    bool IsLoaded() const { return _isLoaded; }
    std::string GetText(std::string_view key, std::string_view otherwise = {}) const;
    int64_t GetInt(std::string_view key, int64_t otherwise = 0) const;
    void Set(std::string_view key, Value value);
    void Remove(std::string_view key);

private:
    void Save();
    SaveStore& _store;
    Value _values;
    bool _isLoaded = false;
};

}  // namespace engine
