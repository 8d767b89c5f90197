// artbuild: draws the SVG files of the atlases that have changed, or writes a picture that shows all sprites of an atlas. --help says how.
#include "art.h"

#include <algorithm>
#include <atomic>
#include <fstream>
#include <map>
#include <mutex>
#include <thread>

#include <fmt/format.h>

#include "app/command_line.h"

namespace {

struct Atlas {
    std::string name;
    std::vector<fs::path> files;
    std::string stamp;  // a hash of the sources: the atlas is drawn again when it differs from the saved one
    std::vector<Sprite> sprites;
    size_t pending = 0;  // files still to be read and pictures to be drawn; those that fail are never taken off
};

std::string ReadFile(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(stream), {}};
}

uint64_t Hash(std::string_view text, uint64_t hash) {
    for (; text.size() >= 8; text.remove_prefix(8)) {
        uint64_t word;
        std::copy_n(text.data(), 8, reinterpret_cast<char*>(&word));
        hash = (hash ^ word) * 0x9e3779b97f4a7c15;
        hash ^= hash >> 32;
    }
    for (char letter : text) hash = (hash ^ static_cast<unsigned char>(letter)) * 0x100000001b3;
    return (hash ^ text.size()) * 0x9e3779b97f4a7c15;
}

// A hash of all that an atlas depends on: this program itself, and the names and contents of its files.
std::string HashInputs(const Atlas& atlas, uint64_t program) {
    uint64_t hash = program;
    for (const fs::path& file : atlas.files) hash = Hash(ReadFile(file), Hash(file.filename().string(), hash));
    return fmt::format("{:016x}", hash);
}

// Runs all jobs on all processors and gathers what went wrong.
class Workers {
public:
    void Run(size_t count, const std::function<void(size_t)>& job) {
        std::atomic<size_t> next = 0;
        const auto work = [&] {
            for (size_t i; (i = next++) < count;) {
                try {
                    job(i);
                } catch (const std::exception& error) {
                    const std::lock_guard lock(_mutex);
                    _errors.push_back(error.what());
                }
            }
        };
        std::vector<std::jthread> threads;
        for (size_t i = 1; i < std::min<size_t>(std::thread::hardware_concurrency(), count); ++i) threads.emplace_back(work);
        work();
    }
    // Prints the errors of all jobs. Returns false if there were none.
    bool PrintErrors() {
        std::sort(_errors.begin(), _errors.end());
        _errors.erase(std::unique(_errors.begin(), _errors.end()), _errors.end());
        for (const std::string& error : _errors) fmt::print(stderr, "{}\n", error);
        return !_errors.empty();
    }
    std::mutex& Mutex() { return _mutex; }

private:
    std::mutex _mutex;
    std::vector<std::string> _errors;
};

std::vector<Atlas> FindAtlases(const fs::path& art, const std::vector<std::string>& names) {
    std::vector<Atlas> atlases;
    for (const auto& folder : fs::directory_iterator(art)) {
        const std::string name = folder.path().filename().string();
        if (!folder.is_directory() || (!names.empty() && std::find(names.begin(), names.end(), name) == names.end())) continue;
        Atlas atlas;
        atlas.name = name;
        for (const auto& file : fs::directory_iterator(folder.path()))
            if (file.path().extension() == ".svg") atlas.files.push_back(file.path());
        std::sort(atlas.files.begin(), atlas.files.end());
        if (!atlas.files.empty()) atlases.push_back(std::move(atlas));
    }
    for (const std::string& name : names)
        if (std::none_of(atlases.begin(), atlases.end(), [&](const Atlas& atlas) { return atlas.name == name; }))
            throw ArtError(fmt::format("{}: no such atlas, or no SVG in it", (art / name).string()));
    return atlases;
}

// Deletes the files of atlases whose source folder is gone, and the PNG files that earlier versions of this program wrote.
void RemoveOldFiles(const fs::path& out, const std::vector<Atlas>& atlases) {
    std::vector<fs::path> gone;
    for (const auto& file : fs::directory_iterator(out)) {
        const fs::path ending = file.path().extension();
        const bool isOurs = ending == ".atlas" || ending == ".pixels" || ending == ".stamp";
        if (ending == ".png" ||
            (isOurs && std::none_of(atlases.begin(), atlases.end(), [&](const Atlas& atlas) { return atlas.name == file.path().stem(); })))
            gone.push_back(file.path());
    }
    for (const fs::path& file : gone) fs::remove(file);
}

int Build(const fs::path& assets, const fs::path& out, const std::vector<std::string>& names) {
    fs::create_directories(out);
    std::vector<Atlas> atlases;
    if (fs::exists(assets / "art")) atlases = FindAtlases(assets / "art", names);
    if (names.empty()) RemoveOldFiles(out, atlases);

    Workers workers;
    const uint64_t program = Hash(ReadFile("/proc/self/exe"), 1);
    workers.Run(atlases.size(), [&](size_t i) { atlases[i].stamp = HashInputs(atlases[i], program); });
    std::erase_if(atlases, [&](const Atlas& atlas) {
        return ReadFile(out / (atlas.name + ".stamp")) == atlas.stamp && fs::exists(out / (atlas.name + ".atlas"));
    });

    struct Job {
        Atlas* atlas;
        fs::path file;
        Drawing draw;
    };
    std::vector<Job> files, drawings;
    for (Atlas& atlas : atlases)
        for (const fs::path& file : atlas.files) files.push_back({&atlas, file, {}});
    for (Atlas& atlas : atlases) atlas.pending = atlas.files.size();
    workers.Run(files.size(), [&](size_t i) {
        auto found = ReadDrawings(files[i].file);
        const std::lock_guard lock(workers.Mutex());
        files[i].atlas->pending += found.size() - 1;
        for (Drawing& drawing : found) drawings.push_back({files[i].atlas, files[i].file, std::move(drawing)});
    });
    workers.Run(drawings.size(), [&](size_t i) {
        Sprite sprite = drawings[i].draw();
        const std::lock_guard lock(workers.Mutex());
        drawings[i].atlas->sprites.push_back(std::move(sprite));
        --drawings[i].atlas->pending;
    });
    workers.Run(atlases.size(), [&](size_t i) {
        Atlas& atlas = atlases[i];
        if (atlas.pending) return;  // a file or drawing has failed, which PrintErrors() prints; the old atlas stays
        // Threads finish in any order; the atlas must not depend on it.
        std::sort(atlas.sprites.begin(), atlas.sprites.end(), [](const Sprite& a, const Sprite& b) { return a.name < b.name; });
        for (size_t j = 1; j < atlas.sprites.size(); ++j)
            if (atlas.sprites[j].name == atlas.sprites[j - 1].name)
                throw ArtError(fmt::format(
                    "{}: sprite \"{}\" is also in {}", atlas.sprites[j].origin, atlas.sprites[j].name, atlas.sprites[j - 1].origin));
        fs::remove(out / (atlas.name + ".stamp"));
        const size_t count = atlas.sprites.size();
        double size = 0;
        for (const Sprite& sprite : atlas.sprites) size += double(sprite.pixels.size()) * 4 / 1e6;
        WriteAtlas(out, atlas.name, std::move(atlas.sprites));
        std::ofstream(out / (atlas.name + ".stamp"), std::ios::binary) << atlas.stamp;
        const std::lock_guard lock(workers.Mutex());
        fmt::print("{}: {} sprites, {:.1f} MB\n", atlas.name, count, size);
    });
    return workers.PrintErrors() ? 1 : 0;
}

}  // namespace

int main(int count, char** arguments) {
    try {
        fs::path assets, out, contact;
        bool silhouettes = false, quiz = false;
        CommandLine line(
            "artbuild --assets FOLDER --out FOLDER [atlas…]\nartbuild --out FOLDER --contact FILE.png [--silhouettes | --quiz] atlas…\n"
            "Draws assets/art/<atlas>/*.svg into the pages that the game reads. Every build calls it.");
        line.Option("--assets", "FOLDER", "where the drawings are", assets)
            .Option("--out", "FOLDER", "where the pages go, or are", out)
            .Option("--contact", "FILE.png", "shows what is on them, with names, instead of drawing", contact)
            .Switch("--silhouettes", "the same, black: can they be told apart?", silhouettes)
            .Switch("--quiz", "black shapes without names, shuffled; the answers stand in FILE.key", quiz)
            .SetWordCount(0);
        if (const auto end = line.Read(count, arguments)) return *end;
        if (out.empty() || assets.empty() == contact.empty() || (!contact.empty() && line.words.empty()))
            throw ArtError("From where, and where to? --help says more.");
        if (contact.empty()) return Build(assets, out, line.words);
        WriteContactSheet(out, line.words,
            silhouettes ? ContactSheet::silhouettes
            : quiz      ? ContactSheet::shuffledSilhouettes
                        : ContactSheet::names,
            contact);
        return 0;
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
}
