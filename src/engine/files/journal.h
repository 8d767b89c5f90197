#pragma once
// What was saved since all files last reached the disk, batch behind batch. A disk sleeps badly when it is asked to write at once; so
// this is all that it is asked for, once for each save. A batch counts from the moment at which it stands here.
#include <sys/types.h>

#include <filesystem>
#include <map>
#include <string>

#include "engine/value.h"

namespace engine {

class Journal {
public:
    using Files = std::map<std::string, Value>;  // the sealed text of each by its name; null: it was removed

    explicit Journal(std::filesystem::path file) : _file(std::move(file)) {}

    bool IsThere() const;
    bool Read();      // false: it is of no use
    void LayAside();  // for whoever can mend it
    const Files& Held() const { return _held; }
    off_t Length() const { return _length; }

    bool Add(const Files& batch);  // waits until the disk has it; what is held already costs nothing
    void Clear();                  // the disk has all files

private:
    std::filesystem::path _file;
    Files _held;
    off_t _length = 0;
};

}  // namespace engine
