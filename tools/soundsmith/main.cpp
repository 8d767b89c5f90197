// soundsmith: makes the game's sounds out of their patches, and measures them.
#include <fmt/format.h>

#include <atomic>
#include <chrono>
#include <fstream>
#include <map>
#include <mutex>
#include <set>
#include <sstream>
#include <thread>

#include "app/command_line.h"
#include "score.h"

namespace fs = std::filesystem;

namespace {

struct Source {
    std::string name, text;
    fs::path patch, made;  // made: the finished clip
    std::string hash;      // of the patch and this program; empty if the clip could not be made
};

std::string ReadFile(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    if (!in) throw std::runtime_error(fmt::format("{}: cannot be read", path.string()));
    return {std::istreambuf_iterator<char>(in), {}};
}

uint64_t Hash(std::string_view text, uint64_t hash = 0xcbf29ce484222325u) {
    for (unsigned char c : text) hash = (hash ^ c) * 0x100000001b3u;
    return hash;
}

// Reads the .patch files, which describe how sounds and music are made. Sorted by name.
std::vector<Source> FindPatches(const fs::path& assets, const fs::path& out) {
    std::vector<Source> sources;
    for (const auto& entry : fs::directory_iterator(assets / "sounds"))
        if (entry.path().extension() == ".patch") {
            Source source{entry.path().stem().string(), ReadFile(entry.path()), entry.path(), {}, {}};
            const PatchReader reader(source.patch.string(), source.text);
            source.made = out / "sounds" / (source.name + (IsMusic(reader) ? ".ogg" : ".wav"));
            sources.push_back(std::move(source));
        }
    std::sort(sources.begin(), sources.end(), [](const Source& a, const Source& b) { return a.name < b.name; });
    return sources;
}

// Calls work(n) for each n from 0 to count - 1, on all cores.
template <class Work>
void RunOnAllCores(size_t count, Work work) {
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    for (size_t i = 0; i < std::min<size_t>(count, std::max(1u, std::thread::hardware_concurrency())); ++i)
        threads.emplace_back([&] {
            for (size_t n; (n = next++) < count;) work(n);
        });
}

// Makes the sound files of all patches that have changed. Returns the program's exit code.
int BuildClips(const fs::path& assets, const fs::path& out) {
    std::vector<Source> sources = FindPatches(assets, out);
    fs::create_directories(out / "sounds");
    // Holds a hash of each clip's patch and of this program. A clip is only made again when its hash has changed.
    const fs::path listPath = out / "sounds" / "made.txt";
    const uint64_t tool = fs::exists("/proc/self/exe") ? Hash(ReadFile("/proc/self/exe")) : 0;
    std::map<std::string, std::string> made;
    if (std::ifstream list(listPath); list)
        for (std::string name, hash; list >> name >> hash;) made[name] = hash;

    std::vector<Source*> work;
    for (Source& source : sources) {
        source.hash = fmt::format("{:016x}", Hash(source.text, tool));
        std::error_code none;
        if (made[source.name] != source.hash || fs::file_size(source.made, none) <= 44 || none) work.push_back(&source);
    }
    // Music first: it takes longest.
    std::stable_sort(work.begin(), work.end(), [](auto* a, auto* b) { return a->text.size() > b->text.size(); });
    std::mutex mutex;
    int failed = 0;
    RunOnAllCores(work.size(), [&](size_t n) {
        Source& source = *work[n];
        try {
            WriteClip(source.made, MakeClip(PatchReader(source.patch.string(), source.text)));
        } catch (const std::exception& error) {
            const std::lock_guard lock(mutex);
            fmt::print(stderr, "{}\n", error.what());
            source.hash.clear();
            ++failed;
        }
    });
    // The files to keep. All others are deleted, so that the game finds no clip whose patch is gone.
    std::set<fs::path> wanted{listPath};
    for (const Source& source : sources) wanted.insert(source.made);
    for (const auto& entry : fs::directory_iterator(out / "sounds"))
        if (!wanted.contains(entry.path())) fs::remove(entry.path());
    std::ofstream list(listPath);
    for (const Source& source : sources)
        if (!source.hash.empty()) list << source.name << ' ' << source.hash << '\n';
    if (!work.empty())
        fmt::print(
            "sounds: {} made, {} failed, {} unchanged\n", work.size() - static_cast<size_t>(failed), failed, sources.size() - work.size());
    return failed ? 1 : 0;
}

// Milliseconds until a tenth of the energy, and until nine tenths have passed.
std::pair<double, double> FindWhenEnergyBeginsAndEnds(const Clip& clip) {
    double all = 0, sum = 0;
    std::pair<double, double> course;
    for (float value : clip.channels[0]) all += double(value) * value;
    for (size_t i = 0; i < clip.Length(); ++i) {
        const double before = sum;
        sum += double(clip.channels[0][i]) * clip.channels[0][i];
        const double ms = static_cast<double>(i) * 1000 / kRate;
        if (before < all * 0.1 && sum >= all * 0.1) course.first = ms;
        if (before < all * 0.9 && sum >= all * 0.9) course.second = ms;
    }
    return course;
}

// Measures all clips and prints what is wrong with them. Returns the program's exit code: 0 if all are as wanted.
int CheckClips(const fs::path& assets, const fs::path& out) {
    const std::vector<Source> sources = FindPatches(assets, out);
    std::vector<std::string> rows(sources.size());
    std::vector<std::vector<std::string>> faults(sources.size());
    RunOnAllCores(sources.size(), [&](size_t n) {
        const Source& source = sources[n];
        try {
            const Clip clip = ReadClip(source.made);
            const double seconds = static_cast<double>(clip.Length()) / kRate, peak = Peak(clip);
            double centroid = 0;
            const double shrill = EnergyShareAbove(clip, 6000, &centroid);
            const double loud = clip.IsMusic() ? MeanLoudness(clip) : MaxLoudness(clip);
            const double wanted = clip.IsMusic() ? kMusicLoudness : kEffectLoudness;
            auto demand = [&](bool met, std::string fault) {
                if (!met) faults[n].push_back(fmt::format("{}: {}", source.name, fault));
            };
            // Two clips may differ by 1.5 dB at most, so each may differ from the wanted loudness by half of that.
            demand(std::abs(loud - wanted) <= 0.75, fmt::format("loudness {:.2f} dB, wanted {:.2f} +- 0.75", loud, wanted));
            demand(peak < kPeak + 1, fmt::format("peak {:.2f} dB, wanted {}", peak, kPeak));
            demand(shrill < 0.1, fmt::format("{:.1f}% of the energy above 6 kHz, wanted below 10%", shrill * 100));
            const auto [begin, end] = FindWhenEnergyBeginsAndEnds(clip);
            rows[n] = fmt::format("{:18} {:6.2f} s {:6.2f} dB  peak {:6.2f}  on a phone {:6.2f}  above 6k {:4.1f}%  centre {:5.0f} Hz",
                source.name, seconds, loud, peak, LoudestMomentOnPhone(clip), shrill * 100, centroid);
            if (clip.IsMusic()) {
                const double seam = SeamRoughness(clip);
                demand(seconds >= 60, fmt::format("{:.1f} s long, wanted 60 at least", seconds));
                demand(seam < 2, fmt::format("the loop's seam is {:.1f} times as rough as the music around it", seam));
                rows[n] += fmt::format("  seam {:.2f}", seam);
            } else {
                demand(LoudestMomentOnPhone(clip) > wanted - 7, "too little is left of it on a phone's speaker");
                rows[n] += fmt::format("  energy {:4.0f} to {:4.0f} ms", begin, end);
            }
        } catch (const std::exception& error) { faults[n].push_back(error.what()); }
    });
    size_t failed = 0;
    for (const std::string& row : rows)
        if (!row.empty()) fmt::print("{}\n", row);
    for (const auto& list : faults) {
        failed += !list.empty();
        for (const std::string& fault : list) fmt::print("FAILED {}\n", fault);
    }
    fmt::print("{} clips, {} out of bounds\n", sources.size(), failed);
    return failed || sources.empty() ? 1 : 0;
}

}  // namespace

int main(int count, char** words) {
    fs::path assets, out;
    bool check = false;
    CommandLine line(
        "soundsmith --assets FOLDER --out FOLDER [--check]\nMakes the game's sounds and music from assets/sounds/*.patch. Every build "
        "calls it.");
    line.Option("--assets", "FOLDER", "where the patches are", assets)
        .Option("--out", "FOLDER", "where the sounds go", out)
        .Switch("--check", "makes nothing; says which sound is too loud, too quiet or too long", check);
    if (const auto end = line.Read(count, words)) return *end;
    if (assets.empty() || out.empty()) return fmt::print(stderr, "From where, and where to? --help says more.\n"), 2;
    try {
        return check ? CheckClips(assets, out) : BuildClips(assets, out);
    } catch (const std::exception& error) {
        fmt::print(stderr, "soundsmith: {}\n", error.what());
        return 1;
    }
}
