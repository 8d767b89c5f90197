#pragma once
#include <stdlib.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>

// A folder of its own for a test or a tool: empty at first, and gone afterwards with all that lies in it.
class FreshFolder {
public:
    FreshFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "lampfolk-XXXXXX").string();
        if (!mkdtemp(name.data())) throw std::runtime_error("there is no place for a folder: " + name);
        path = name;
    }
    FreshFolder(const FreshFolder&) = delete;
    ~FreshFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    std::filesystem::path operator/(const std::filesystem::path& name) const { return path / name; }
    // The folders on the way to the file are made, too.
    void Write(const std::filesystem::path& name, std::string_view text) const {
        std::filesystem::create_directories((path / name).parent_path());
        std::ofstream(path / name, std::ios::binary) << text;
    }
    std::filesystem::path path;
};
