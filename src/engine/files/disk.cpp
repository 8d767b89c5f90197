#include "engine/files/disk.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <functional>
#include <thread>

namespace engine {

Unreadable::Unreadable(const std::filesystem::path& path, std::error_code problem)
    : std::system_error(problem, path.string() + " cannot be read now"), file(path) {}

}  // namespace engine

namespace engine::disk {

namespace fs = std::filesystem;

static std::error_code LastError() { return {errno, std::generic_category()}; }

// Runs a system call for a path, up to three times, as a network drive may fail for a moment. False when there is no such file or
// folder; all other errors are thrown as Unreadable.
static bool Retry(const fs::path& path, const std::function<std::error_code()>& ask) {
    for (int tries = 1;; ++tries) {
        const std::error_code problem = ask();
        if (!problem) return true;
        if (problem == std::errc::no_such_file_or_directory || problem == std::errc::not_a_directory) return false;
        if (tries == 3) throw Unreadable(path, problem);
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
}

// Reads a file without trying again after an error.
static std::error_code ReadOnce(const fs::path& file, std::string& text) {
    text.clear();
    const int in = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (in < 0) return LastError();
    char buffer[65536];
    std::error_code problem;
    for (ssize_t n = 1; n != 0 && !problem;) {
        n = read(in, buffer, sizeof buffer);
        if (n > 0) text.append(buffer, static_cast<size_t>(n));
        else if (n < 0 && errno != EINTR) problem = LastError();
    }
    close(in);
    return problem;
}

bool Read(const fs::path& file, std::string& text) {
    return Retry(file, [&] { return ReadOnce(file, text); });
}

std::optional<off_t> Size(const fs::path& file) {
    struct stat found {};
    const bool isThere = Retry(file, [&] { return stat(file.c_str(), &found) == 0 ? std::error_code() : LastError(); });
    return isThere ? std::optional(found.st_size) : std::nullopt;
}

// Waits until an open file or folder has reached the disk. Some network drives and shared folders cannot do that, least of all for a folder:
// what is written there counts as safe, as the journal would grow for ever otherwise.
static std::error_code SyncDescriptor(int file) {
    if (fsync(file) == 0 || errno == EINVAL || errno == ENOTSUP) return {};
    return LastError();
}

std::error_code Write(const fs::path& file, std::string_view text, bool sync, off_t offset) {
    const int out = open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (out < 0) return LastError();
    std::error_code problem;
    if (ftruncate(out, offset) != 0 || lseek(out, offset, SEEK_SET) != offset) problem = LastError();
    for (size_t at = 0; !problem && at < text.size();) {
        const ssize_t n = write(out, text.data() + at, text.size() - at);
        if (n > 0) at += static_cast<size_t>(n);
        else if (n == 0 || errno != EINTR) problem = n == 0 ? std::make_error_code(std::errc::io_error) : LastError();
    }
    if (!problem && sync) problem = SyncDescriptor(out);
    if (close(out) != 0 && !problem) problem = LastError();
    return problem;
}

std::error_code Rename(const fs::path& from, const fs::path& to) {
    std::error_code problem;
    fs::rename(from, to, problem);
    return problem;
}

std::error_code Sync(const fs::path& path) {
    const int f = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (f < 0) return LastError();
    const std::error_code problem = SyncDescriptor(f);
    close(f);
    return problem;
}

void StartSync(const fs::path& file) {
    const int f = open(file.c_str(), O_RDONLY | O_CLOEXEC);
    if (f < 0) return;
    sync_file_range(f, 0, 0, SYNC_FILE_RANGE_WRITE);
    close(f);
}

}  // namespace engine::disk
