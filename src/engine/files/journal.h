#pragma once
// All that was saved since the player's files last reached the disk, batch behind batch. A save waits until the disk has its batch here, in
// this one file; the files themselves are written without waiting, which spares the disk. A batch is safe as soon as this file has it.
#include <sys/types.h>

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <system_error>

#include "engine/value.h"

namespace engine {

// The file that keeps saved batches until the player's files have reached the disk.
class Journal {
public:
    using Files = std::map<std::string, Value>;  // the sealed text of each file, by the file's name; null: the file was removed
    enum class State { Absent, Sound, Broken };

    explicit Journal(std::filesystem::path file) : _file(std::move(file)) {}

    const std::filesystem::path& Path() const { return _file; }
    State Read();                             // reads the batches from the file; throws Unreadable
    void RenameToBroken();                    // renames the journal to .broken, for somebody who can mend it
    std::error_code Add(const Files& batch);  // waits until the disk has it; files that are held unchanged are not written again
    void Clear();                             // removes the journal: to be called when the disk has all files

    const Files& JournaledFiles() const { return _journaledFiles; }  // the latest content of each file; only for the thread that writes
    off_t Length() const { return _length; }
    std::optional<Value> Find(const std::string& name) const;  // can be called from any thread

private:
    void Forget();
    std::filesystem::path _file;
    mutable std::mutex _journaledFilesMutex;  // locked while `_journaledFiles` changes
    Files _journaledFiles;                    // what the journal holds: the latest content of each file
    off_t _length = 0;
};

}  // namespace engine
