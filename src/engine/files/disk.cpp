#include "engine/files/disk.h"

#include <fcntl.h>
#include <unistd.h>

#include <cstdio>

namespace engine::disk {

namespace fs = std::filesystem;

bool Read(const fs::path& file, std::string& text) {
    std::FILE* in = std::fopen(file.c_str(), "rb");
    if (!in) return false;
    char buffer[65536];
    text.clear();
    for (size_t n; (n = std::fread(buffer, 1, sizeof buffer, in)) > 0;) text.append(buffer, n);
    const bool good = !std::ferror(in);
    std::fclose(in);
    return good;
}

bool Write(const fs::path& file, std::string_view text, bool sync, off_t behind) {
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

bool Sync(const fs::path& path) {
    const int f = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (f < 0) return false;
    const bool good = fsync(f) == 0;
    close(f);
    return good;
}

void StartSync(const fs::path& file) {
    const int f = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (f < 0) return;
    sync_file_range(f, 0, 0, SYNC_FILE_RANGE_WRITE);
    close(f);
}

}  // namespace engine::disk
