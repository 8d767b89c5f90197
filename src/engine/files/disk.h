#pragma once
// Whole files, read and written with the system's own calls: what these answer decides whether a player's file may be replaced.
#include <sys/types.h>

#include <filesystem>
#include <string>
#include <string_view>

namespace engine::disk {

bool Read(const std::filesystem::path& file, std::string& text);
// Behind the first so many bytes, which stay. `sync` waits until all of it has reached the disk.
bool Write(const std::filesystem::path& file, std::string_view text, bool sync, off_t behind = 0);
bool Sync(const std::filesystem::path& path);       // waits until a file or folder has reached the disk
void StartSync(const std::filesystem::path& file);  // many files reach it together, as soon as all of them are on their way

}  // namespace engine::disk
