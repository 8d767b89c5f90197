#include "foundation/file_trouble.h"

#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstring>

#include "engine/game.h"
#include "foundation/localize_service.h"
#include "foundation/preferences.h"

namespace fs = std::filesystem;

static std::string UserName(uid_t user) {
    const passwd* entry = getpwuid(user);
    return entry ? entry->pw_name : std::to_string(user);
}

// The path as a terminal understands it: ~/games, or '/mnt/my games'.
static std::string QuoteForTerminal(const fs::path& path) {
    const char* home = std::getenv("HOME");
    std::string text = path.string(), front;
    if (home && *home && text.starts_with(std::string(home) + "/")) front = "~/", text = text.substr(std::strlen(home) + 1);
    if (text.find_first_not_of("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_-./+,:@") == text.npos) return front + text;
    std::string quoted;
    for (const char c : text) quoted += c == '\'' ? std::string("'\\''") : std::string(1, c);
    return front + "'" + quoted + "'";
}

// The file's name with that of its folder.
static std::string ShortName(const fs::path& file) { return (file.parent_path().filename() / file.filename()).string(); }

// The folder that the advice to the player names: the one that holds saves and cloud together, or `file` if they lie apart. Other files
// there probably have the wrong owner, too.
static fs::path FolderToMend(const fs::path& file) {
    const auto& options = engine::Game::Current().GetOptions();
    const fs::path both = options.saves.parent_path();
    return both == options.cloud.parent_path() && both.filename() == "lampfolk" ? both : file;
}

FileTrouble FileTrouble::Of(const fs::path& file, std::error_code problem) {
    if (problem == std::errc::no_space_on_device || problem.value() == EDQUOT) return {Localized("file_no_room"), {}};
    if (problem == std::errc::read_only_file_system) return {Localized("file_read_only"), {}};
    if (problem != std::errc::permission_denied && problem != std::errc::operation_not_permitted)
        return {Localized("file_silent", {QuoteForTerminal(file)}), {}};
    struct stat found {};
    fs::path barred = file;  // the file or, if it cannot be reached, the folder above it that denies access
    while (stat(barred.c_str(), &found) != 0 && barred.has_relative_path()) barred = barred.parent_path();
    if (found.st_uid == geteuid())
        return {Localized("file_barred", {ShortName(barred)}), "chmod -R u+rwX " + QuoteForTerminal(FolderToMend(barred))};
    return {Localized("file_of_another", {ShortName(barred), UserName(found.st_uid)}),
        "sudo chown -R " + UserName(geteuid()) + " " + QuoteForTerminal(FolderToMend(barred))};
}

std::string GetSaveTroubleText() {
    return Localized("save_fail", {FileTrouble::Of(engine::Game::Current().GetOptions().saves, GetSaveStore().LastProblem()).reason});
}
