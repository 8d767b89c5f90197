#pragma once
// Why a file of the player cannot be read or written, in his language, and what he can do about it.
#include <filesystem>
#include <string>
#include <system_error>

struct FileTrouble {
    std::string reason;  // a sentence that tells the player what is wrong
    std::string remedy;  // a command for the terminal; empty when none helps
    static FileTrouble Of(const std::filesystem::path& file, std::error_code problem);
};

std::string GetSaveTroubleText();  // the message that the player sees while the game cannot be saved
