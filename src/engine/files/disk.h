#pragma once
// Whole files, read and written with the system's own calls. Their result decides whether a player's file may be replaced:
//
//   there is no such file or folder    the file is absent, and the caller creates a new one
//   the file was read to its end       the caller checks it. A damaged file is kept as .broken, and its good copy is used instead
//   any other error                    Unreadable is thrown, so that no caller overwrites a file that may be readable later
#include <sys/types.h>

#include <optional>
#include <system_error>

#include "engine/files.h"

namespace engine::disk {

bool Read(const std::filesystem::path& file, std::string& text);  // false: there is no such file
std::optional<off_t> Size(const std::filesystem::path& file);     // nothing: there is no such file

// The functions below return the error, if there was one.

// The first `offset` bytes of the file stay, the rest becomes `text`. With `sync` it waits until all of it has reached the disk.
std::error_code Write(const std::filesystem::path& file, std::string_view text, bool sync, off_t offset = 0);
std::error_code Rename(const std::filesystem::path& from, const std::filesystem::path& to);
std::error_code Sync(const std::filesystem::path& path);  // waits until a file or folder has reached the disk
void StartSync(const std::filesystem::path& file);        // starts the writing without waiting: saves time before Sync of many files

}  // namespace engine::disk
