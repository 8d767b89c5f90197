#pragma once
#include <stdlib.h>

#include <filesystem>

// From now on each FreshFolder lies in memory, if there is room, so that tests that save thousands of times don't wait for the disk. If
// TMPDIR is set already, it stays.
inline void KeepFilesInMemory() {
    std::error_code none;
    if (const auto room = std::filesystem::space("/dev/shm", none); !none && room.available > 1'000'000'000)
        setenv("TMPDIR", "/dev/shm", 0);
}
