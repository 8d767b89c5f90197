#pragma once
#include <stdlib.h>

#include <filesystem>

// Fresh folders lie in memory from now on, where there is room: whoever saves thousands of times need not wait for a disk each time.
// TMPDIR names another place.
inline void KeepFilesInMemory() {
    std::error_code none;
    if (const auto room = std::filesystem::space("/dev/shm", none); !none && room.available > 1'000'000'000)
        setenv("TMPDIR", "/dev/shm", 0);
}
